#include "store/packs/OpenPackData.h"

#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "engine/data/Unicode.h"
#include "store/products/IAPManager.h"
#include "ui/navigation/HomeScreenSceneLoader.h"

namespace {
constexpr const char* packScene = "OpenPack";
}  // namespace

OpenPackData& OpenPackData::Get() { return Customer::Instance()->Get<OpenPackData>(); }

void OpenPackData::Open(std::vector<Pack> packs, const std::string& source) {
  const Customer* customer = Customer::Instance();
  CanvasOverlay* overlay = CanvasOverlay::Instance();
  if (!customer || packs.empty() || Get().Opening()) return;
  Get().loading.emplace();
  const int64_t before = customer->custProfile.xp;
  Get().seasonPoints = customer->battlePassPoints;
  // The overlay waits, since it outlives the screen that asked.
  Send<OpenPackRequest>(packs.front().id)
      .Then(overlay, [before, packs, source, player = Ref(customer)](const auto& request) {
        if (!player) return;
        OpenPackData& data = Get();
        if (!request->succeeded) {
          data.loading.reset();
          if (data.openedFrom.empty()) Forget();  // there is nothing to leave
          return;
        }
        data.packSource = source;
        data.waiting.assign(packs.begin() + 1, packs.end());
        data.starterPack = false;
        data.Show(packs.front().packModelID, request->answer, before);
      });
}

void OpenPackData::ShowStarterPack(const std::string& model, std::vector<OpenPackCardModel> rows,
                                   int64_t experienceBefore, std::function<void()> leadOn) {
  Forget();
  OpenPackData& data = Get();
  data.closed = std::move(leadOn);
  data.seasonPoints = Customer::Instance()->battlePassPoints;
  data.starterPack = true;
  data.loading.emplace();
  data.Show(model, std::move(rows), experienceBefore);
}

void OpenPackData::Show(const std::string& model, std::vector<OpenPackCardModel> rows,
                        int64_t experienceBefore) {
  packModelID = model;
  packCardModels = std::move(rows);
  experience = experienceBefore;
  SendCurrencyEvent();
  Scenes& scenes = World::Current().scenes;
  if (scenes.Active() != packScene) openedFrom = scenes.Active();
  scenes.Load(packScene);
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

void OpenPackData::SendCurrencyEvent() const {
  for (const OpenPackCardModel& row : packCardModels) {
    const bool coins = row.curid == Currency::coins;
    if (!coins && row.curid != Currency::gems) continue;
    const auto amount = ToNumber<int64_t>(row.qty);
    if (!amount) continue;
    const bool known = !packSource.empty();
    const std::string where = product ? product->code : known ? packSource : World::Current().scenes.Active();
    AnalyticsManager::CurrencyGained("consumable_currency", row.curid, coins ? "Coins" : "Gems", *amount,
                                     where,
                                     product ? "buy_pack"
                                     : known ? "claimed_reward"
                                             : "unknown");
  }
}
