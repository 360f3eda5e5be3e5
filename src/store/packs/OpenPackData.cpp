#include "store/packs/OpenPackData.h"

#include <charconv>

#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "store/products/IAPManager.h"
#include "store/shop/LevelUpOffer.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
constexpr const char* packScene = "OpenPack";
}

void OpenPackData::Open(std::vector<Pack> packs, const std::string& source) {
  const Customer* customer = Customer::Instance();
  CanvasOverlay* overlay = CanvasOverlay::Instance();
  if (!customer || packs.empty() || overlay->LoadingViewActive()) return;
  overlay->ShowLoadingView();
  opening = true;
  const CustProfile& profile = customer->custProfile;
  const PackExperienceBar before(profile.xp, profile.xpp, profile.xpThreshold);
  // The overlay waits, since it outlives the screen that asked.
  Send<OpenPackRequest>(packs.front().id)
      .Then(overlay, [overlay, before, packs, source, player = Ref(customer)](const auto& request) {
        if (!request->succeeded || !player) {
          opening = false;
          if (openedFrom.empty()) Forget();  // there is nothing to leave
          return overlay->HideLoadingView();
        }
        packSource = source;
        waiting.assign(packs.begin() + 1, packs.end());
        starterPack = false;
        Show(packs.front().packModelID, request->answer, before);
      });
}

void OpenPackData::ShowStarterPack(const std::string& model, std::vector<OpenPackCardModel> rows,
                                   const PackExperienceBar& before, std::function<void()> leadOn) {
  Forget();
  closed = std::move(leadOn);
  starterPack = true;
  CanvasOverlay::Instance()->ShowLoadingView();
  Show(model, std::move(rows), before);
}

void OpenPackData::Show(const std::string& model, std::vector<OpenPackCardModel> rows,
                        const PackExperienceBar& before) {
  packModelID = model;
  packCardModels = std::move(rows);
  experience = before;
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

void OpenPackData::Close() {
  const auto tell = closed;
  const std::string back = openedFrom;
  const bool leadsOn = starterPack, forMoney = product && product->ForMoney(), offer = showLevelUp;
  Forget();
  if (tell) tell();
  if (leadsOn && tell) return;
  if (forMoney && CustomerManager::Instance()->IsGuest()) IAPManager::CreateAccountWarning();
  if (offer) LevelUpOffer::Show();
  back.empty() ? SceneUtilities::LoadHomeScreen() : World::Current().scenes.Load(back);
}

void OpenPackData::Forget() {
  closed = {};
  openedFrom.clear();
  packSource.clear();
  product.reset();
  waiting.clear();
  xpRewardInPack = 0;
  openingRegularSpin = starterPack = showLevelUp = false;
}

void OpenPackData::SendCurrencyEvent() {
  for (const OpenPackCardModel& row : packCardModels) {
    const bool coins = row.curid == Currency::coins;
    if (!coins && row.curid != Currency::gems) continue;
    int64_t amount = 0;
    const char* end = row.qty.data() + row.qty.size();
    if (const auto read = std::from_chars(row.qty.data(), end, amount);
        read.ec != std::errc() || read.ptr != end)
      continue;
    const bool known = !packSource.empty();
    const std::string where = product ? product->code : known ? packSource : World::Current().scenes.Active();
    AnalyticsManager::CurrencyGained("consumable_currency", row.curid, coins ? "Coins" : "Gems", amount,
                                     where,
                                     product ? "buy_pack"
                                     : known ? "claimed_reward"
                                             : "unknown");
  }
}
