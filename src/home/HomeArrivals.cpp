#include "home/HomeArrivals.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "engine/ui/Button.h"
#include "engine/ui/SceneChange.h"
#include "home/news/FeedCache.h"
#include "home/news/NewsViewFullScreenViewController.h"
#include "home/prompts/AppStoreReviewPopup.h"
#include "home/prompts/NotificationsPermissionPopup.h"
#include "links/ReferralRequests.h"
#include "settings/SettingsScreenController.h"
#include "social/referrals/ReferralCodeViewController.h"
#include "store/RedeemCodeView.h"
#include "store/rewards/RewardsPopup.h"
#include "store/shop/LevelUpOffer.h"
#include "store/shop/LoadBuyProductView.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/Popup.h"

namespace {

// Whoever has gone on while we asked isn't called back.
bool IsStillHere() {
  return !AppStaticData::Get().activePopup && !World::Current().Get<SceneChange>().Covers() &&
         HomeScreenSceneLoader::IsAtHome();
}

// By a notification.
void ShowTrade(Customer&, const Answer<bool>& shown) {
  const std::string listing = std::exchange(AppStaticData::Get().deepLinkListingID, {});
  if (!listing.empty()) CanvasOverlay::Instance()->ShowTradeSummaryView(listing);
  shown(!listing.empty());
}

void ShowPromoCode(Customer&, const Answer<bool>& shown) {
  const std::string code = std::exchange(AppStaticData::Get().promoCode, {});
  if (!code.empty()) RedeemCodeView::Open(code);
  shown(!code.empty());
}

// Who has just followed a friend's link is answered at once. Later they are asked once a session; the code
// stands in the field already.
struct ReferralQuestion {
  bool asked = false;
};
void ShowReferral(Customer& player, const Answer<bool>& shown) {
  CustomerManager& manager = *CustomerManager::Instance();
  bool& asked = player.Get<ReferralQuestion>().asked;
  const bool wasInvited = std::exchange(AppStaticData::Get().wasInvited, false);
  const bool isDue =
      !manager.GetReferrersCode().empty() && (wasInvited || (!asked && manager.MayEnterReferralCode()));
  if (!isDue) return shown(false);
  const auto ask = [&manager, &asked, shown, wasInvited](bool isHere) {
    const bool asks = isHere && !manager.GetReferrersCode().empty();
    asked |= asks;
    AppStaticData::Get().wasInvited |= wasInvited && !isHere;  // they are asked on the next visit
    if (asks) ReferralCodeViewController::OpenOrExplain();
    shown(asks || !isHere);  // what comes next needs home, too
  };
  if (!player.referralCode.empty()) return ask(true);
  // The link may be the player's own.
  struct OwnCodeRequest : ReferralTierStatusRequest {
    OwnCodeRequest() { isQuiet = true; }
  };
  Send<OwnCodeRequest>().Then(&player, [ask](const auto&) { ask(IsStillHere()); });
}

void AskToRegister(Customer&, const Answer<bool>& shown) {
  const bool isDue = std::exchange(AppStaticData::Get().showCreateAccountPopup, false) &&
                     CustomerManager::Instance()->IsGuest();
  if (isDue) CreateAccountPopup::Open(&ReferralCodeViewController::Offer, "REGISTER NOW!");
  shown(isDue);
}

void ShowProduct(Customer&, const Answer<bool>& shown) {
  const std::string code = std::exchange(AppStaticData::Get().productCode, {});
  if (code.empty()) return shown(false);
  LoadBuyProductView::ShowViewWithProductCode(code, "link").Then(CanvasOverlay::Instance(), [shown](bool) {
    shown(true);  // the product, or why there is none
  });
}

// A link to the player's own profile, or to trades that may still be locked.
void PressButton(Customer&, const Answer<bool>& shown) {
  const std::string section = std::exchange(AppStaticData::Get().sceneSection, {});
  const char* button = section == "PROFILE" ? "avatarButton" : section == "TRADES" ? "tradeButton" : nullptr;
  if (button) World::Current().scenes.ActiveRoot()->Find(button)->Get<Button>()->Click();
  shown(button != nullptr);
}

void OfferForNewLevel(Customer&, const Answer<bool>& shown) {
  LevelUpOffer::ShowNew().Then(CanvasOverlay::Instance(), shown);
}

// Of those who have left the first steps without one.
void AskForNickname(Customer& player, const Answer<bool>& shown) {
  const bool* chosen = player.prefs.get_started.Find("Nickname");
  const bool isMissing = chosen && *chosen && !player.HasNickname();
  if (isMissing) CanvasOverlay::Instance()->Open<Popup>("Profile/ProfileNicknamePopup");
  shown(isMissing);
}

// An article that announces itself. Without an answer the others have their turn all the same.
void ShowNews(Customer& player, const Answer<bool>& shown) {
  if (FeedCache::ShouldHideNews()) return shown(false);
  FeedCache& news = player.Get<FeedCache>();
  news.GetNews(0).Then(&news, [&news, shown](bool) {
    const auto article = IsStillHere() ? news.TakeAnnouncement() : std::nullopt;
    if (article) NewsViewFullScreenViewController::Open(*article);
    shown(article.has_value());
  });
}

void AskForReview(Customer& player, const Answer<bool>& shown) {
  const bool isDue = AppStoreReviewPopup::IsDue(player);
  if (isDue) CanvasOverlay::Instance()->Open<Popup>("Prompts/AppStoreReviewPopup");
  shown(isDue);
}

void AskForNotifications(Customer&, const Answer<bool>& shown) {
  const bool isDue = IsStillHere() && NotificationsPermissionPopup::IsDue();
  if (isDue) CanvasOverlay::Instance()->Open<Popup>("Prompts/NotificationsPermissionPopup");
  shown(isDue);
}

// First what a link has brought, then what we offer, then what we want of the player.
constexpr HomeArrival arrivals[] = {
    {.ask = ShowTrade},
    {.ask = AskToRegister},
    {.ask = ShowPromoCode},
    {.ask = ShowReferral},
    {.ask = ShowProduct},
    {.ask = PressButton},
    {.ask = OfferForNewLevel},
    {.ask = AskForNickname, .seldom = true},
    {.ask = ShowNews, .seldom = true},
    {.ask = AskForReview, .seldom = true},
    {.ask = AskForNotifications},
};

}  // namespace

std::span<const HomeArrival> HomeArrival::All() { return arrivals; }

bool HomeArrival::ComeBack() {
  const int rewards = std::exchange(AppStaticData::Get().rewardsTabIndex, -1);
  const bool settings = std::exchange(AppStaticData::Get().opensSettings, false);
  if (rewards >= 0) RewardsPopup::Open(rewards);
  if (settings) SettingsScreenController::Open();
  return rewards >= 0 || settings;
}
