#include "store/shop/LevelUpOffer.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopBuyPopupView.h"

void LevelUpOffer::Show() {
  Customer* player = Customer::Instance();
  if (!player) return;
  const std::string& rank = player->custProfile.rank;
  const RWProduct* found = player->Get<IAPManager>().GetProductForCode("LVL_" + ToUpper(rank));
  if (!found) return;
  RWProduct product = *found;
  PrefsHelper::SetLevelUpPopupRankShown(rank);
  AnalyticsManager::SendGenericAnalyticsEvent("level_up_offer_shown", {{"bundle", product.code}});
  // Its time begins when it is first seen.
  if (player->prefs.levelupOfferTimestamp <= 0) {
    constexpr int64_t tenMinutes = 10;
    const int64_t minutes = product.saleLifetimeMins > 0 ? product.saleLifetimeMins : tenMinutes;
    PrefsHelper::SetLevelUpOfferEndTime(World::Current().clock.UtcNow() / 1000 + minutes * 60);
  }
  product.offerEnd = player->prefs.levelupOfferTimestamp;
  LoadBuyProductView::ShowViewWithProduct(product, "home_level_up").isLevelUpPack = true;
}
