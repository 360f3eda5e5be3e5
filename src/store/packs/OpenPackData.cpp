#include "store/packs/OpenPackData.h"

#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Backend.h"
#include "app/LocalisationManager.h"
#include "engine/data/Unicode.h"
#include "store/products/IAPManager.h"
#include "ui/images/ImageManager.h"
#include "ui/navigation/HomeScreenSceneLoader.h"

namespace {

constexpr const char* packScene = "OpenPack";

// Of the packs seen before, by model and language.
struct PackLooks : std::map<std::string, RWPackModel> {};

// With its pictures; the scenery may follow.
Routine FindLook(Ref<Customer> player, std::string model, Answer<RWPackModel> found) {
  const double asked = World::Current().clock.time;
  const std::string known = model + LocalisationManager::Get().languageKey;
  RWPackModel look = player->Get<PackLooks>()[known];
  if (look.id == 0 && !model.empty()) look = (co_await Send<GetPackModelRequest>(model))->answer;
  const Answer<TexturePtr> picture, scenery;
  ImageManager::LoadImageForKey(look.Asset("img"), nullptr, picture);
  ImageManager::LoadImageForKey(look.Asset("packOpeningBackground"), nullptr, scenery);
  const double latest = World::Current().clock.time + 0.3;
  co_await Until([=] {
    return Backend::Current().HasGivenUp(asked) ||
           (picture.Ready() && (scenery.Ready() || World::Current().clock.time > latest));
  });
  if (player) player->Get<PackLooks>()[known] = look;
  found(look);
}

}  // namespace

OpenPackData& OpenPackData::Get() { return Customer::Instance()->Get<OpenPackData>(); }

void OpenPackData::Open(std::vector<Pack> packs, const std::string& source) {
  const Customer* customer = Customer::Instance();
  if (!customer || Get().Opening()) return;
  if (packs.empty()) return ScreenGone();
  OpenPackData& data = Get();
  data.packSource = source;
  data.waiting.assign(packs.begin() + 1, packs.end());
  data.starterPack = false;
  data.Begin(packs.front().packModelID, customer->custProfile.xp);
  Send<OpenPackRequest>(packs.front().id)
      .Then(CanvasOverlay::Instance(), [contents = data.contents](const auto& request) {
        contents(request->succeeded ? Contents(request->answer) : std::nullopt);
      });
}

void OpenPackData::ShowStarterPack(const std::string& model, std::vector<OpenPackCardModel> rows,
                                   int64_t experienceBefore, std::function<void()> leadOn) {
  Forget();
  OpenPackData& data = Get();
  data.closed = std::move(leadOn);
  data.starterPack = true;
  data.Begin(model, experienceBefore);
  data.contents(std::move(rows));
}

void OpenPackData::Begin(const std::string& model, int64_t experienceBefore) {
  Customer* customer = Customer::Instance();
  packModelID = model;
  contents = {};
  askedAt = World::Current().clock.time;
  experience = experienceBefore;
  seasonPoints = customer->battlePassPoints;
  loading.emplace();
  // The overlay outlives the screen that asked.
  CanvasOverlay::Instance()->StartRoutine(Come(customer));
}

// The old screen stays until the pack can be seen.
Routine OpenPackData::Come(Ref<Customer> player) {
  const RWPackModel look = co_await LookOf(Get().packModelID);
  if (!player) co_return;
  OpenPackData& data = Get();
  if (data.contents.Ready() && !data.contents.Value()) co_return GiveUp();
  data.look = look;
  Scenes& scenes = World::Current().scenes;
  if (scenes.Active() != packScene) data.openedFrom = scenes.Active();
  scenes.Load(packScene);
}

// The player has been told why.
void OpenPackData::GiveUp() {
  Get().loading.reset();
  World::Current().scenes.Active() == packScene ? Close() : Forget();
}

Answer<RWPackModel> OpenPackData::LookOf(const std::string& model) {
  const Answer<RWPackModel> look;
  World::Current().routines.Start(FindLook(Customer::Instance(), model, look));
  return look;
}

void OpenPackData::Open(const Reward& reward) {
  std::vector<Pack> packs;
  for (const auto& [model, ids] : reward.pack)
    for (const int64_t id : ids) packs.push_back({.packModelID = model, .id = std::to_string(id)});
  Open(std::move(packs), reward.source);
}

// A link may lead away: what was said of these packs isn't true of the next ones.
void OpenPackData::ScreenGone() {
  if (Customer::Instance() && !Get().Opening() && World::Current().scenes.Active() != packScene) Forget();
}

void OpenPackData::Close() {
  const OpenPackData done = std::exchange(Get(), {});
  if (done.closed) done.closed();
  if (done.starterPack && done.closed) return;
  if (done.product && done.product->ForMoney()) IAPManager::CreateAccountWarning(*done.product);
  done.openedFrom.empty() ? HomeScreenSceneLoader::LoadHomeScreen()
                          : World::Current().scenes.Load(done.openedFrom);
}

void OpenPackData::SendCurrencyEvent(const std::vector<OpenPackCardModel>& rows) const {
  for (const OpenPackCardModel& row : rows) {
    const bool coins = row.curid == Currency::coins;
    if (!coins && row.curid != Currency::gems) continue;
    const auto amount = ToNumber<int64_t>(row.qty);
    if (!amount) continue;
    const bool known = !packSource.empty();
    const std::string where = product ? product->code : known ? packSource : openedFrom;
    AnalyticsManager::CurrencyGained("consumable_currency", row.curid, coins ? "Coins" : "Gems", *amount,
                                     where,
                                     product ? "buy_pack"
                                     : known ? "claimed_reward"
                                             : "unknown");
  }
}
