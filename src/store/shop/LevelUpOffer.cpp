#include "store/shop/LevelUpOffer.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopBuyPopupView.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

constexpr int64_t earned = -1;

void Open(RWProduct product, const std::string& rank) {
  const Customer* player = Customer::Instance();
  PrefsHelper::SetLevelUpPopupRankShown(rank);
  AnalyticsManager::SendGenericAnalyticsEvent("level_up_offer_shown", {{"bundle", product.code}});
  // Its time begins when it is first seen.
  if (player->prefs.levelupOfferTimestamp <= 0) {
    constexpr int64_t tenMinutes = 10;
    const int64_t minutes = product.saleLifetimeMins > 0 ? product.saleLifetimeMins : tenMinutes;
    PrefsHelper::SetLevelUpOfferEndTime(World::Current().clock.UtcSeconds() + minutes * 60);
  }
  product.offerEnd = player->prefs.levelupOfferTimestamp;
  AnalyticsManager::SendGenericAnalyticsEvent("level_up_offer_viewed");
  LoadBuyProductView::ShowViewWithProduct(product, "home_level_up").isLevelUpPack = true;
}

// Several places may ask for a new one at once: the first that has it shows it. Who has asked for it reads
// why there is none.
Answer<bool> Find(bool onlyNew) {
  const Answer<bool> shown;
  Customer* player = Customer::Instance();
  const std::string rank = player->custProfile.rank;
  player->Get<IAPManager>()
      .GetProductForCodeAsync("LVL_" + ToUpper(rank))
      .Then(player, [player, rank, onlyNew, shown](const IAPManager::Offer& offer) {
        const bool due = offer.product && (!onlyNew || player->prefs.levelupOfferTimestamp == earned);
        if (due) Open(*offer.product, rank);
        if (!onlyNew && !offer.whyNone.empty()) CanvasOverlay::ShowErrorMessage(offer.whyNone);
        shown(due);
      });
  return shown;
}

}  // namespace

void LevelUpOffer::Earn() {
  const Customer* player = Customer::Instance();
  if (player->custProfile.rank != player->prefs.levelUpPopupShown)
    PrefsHelper::SetLevelUpOfferEndTime(earned);
}

Answer<bool> LevelUpOffer::ShowNew() {
  const Customer* player = Customer::Instance();
  if (player && player->prefs.levelupOfferTimestamp == earned) return Find(true);
  const Answer<bool> none;
  none(false);
  return none;
}

Answer<bool> LevelUpOffer::Show() { return Find(false); }

int64_t LevelUpOffer::SecondsLeft() {
  const Customer* player = Customer::Instance();
  if (!player || player->prefs.levelupOfferTimestamp <= 0) return 0;
  const int64_t left = player->prefs.levelupOfferTimestamp - World::Current().clock.UtcSeconds();
  if (left <= 0) PrefsHelper::SetLevelUpOfferEndTime(0);
  return std::max<int64_t>(left, 0);
}
