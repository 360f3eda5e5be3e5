#include "store/adverts/HouseAdHandler.h"

#include "account/Currency.h"
#include "account/CurrencyRequestWithRetry.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "services/Services.h"
#include "store/adverts/AdConsent.h"
#include "store/adverts/HouseAdvert.h"
#include "store/adverts/WatchedAdverts.h"
#include "ui/audio/MusicManager.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"

namespace {

constexpr const char* platform = "House";

const char* NameOf(AdPlacement channel) {
  if (channel == AdPlacement::SPIN) return "Reward Spin";
  return channel == AdPlacement::TRADE ? "Trade Complete" : "Post Game";
}

const Currency& PaidOn(AdPlacement channel) {
  return *Currency::Find(channel == AdPlacement::SPIN    ? Currency::spins
                         : channel == AdPlacement::TRADE ? Currency::tradeTokens
                                                         : Currency::gems);
}

HouseAdvert& Play() { return CanvasOverlay::Instance()->Open<HouseAdvert>("Adverts/HouseAdvert"); }

}  // namespace

IAdHandler& IAdHandler::Current() { return *HouseAdHandler::Instance(); }

void HouseAdHandler::SetAdButton(Button& button, Object& spinner, AdPlacement channel,
                                 const std::string& view) {
  RemoveAdButton();
  if (loadingSpinner) loadingSpinner->SetActive(false);
  playAdButton = &button;
  loadingSpinner = &spinner;
  channelToPlay = channel;
  adView = view;
  AnalyticsManager::AdOpportunity(platform, NameOf(channel), view);
  button.clicked.Clear();
  button.clicked.Add(this, &HouseAdHandler::ShowRewardedAd);
  button.SetInteractable(true);
  if (auto* label = button.object().GetInChildren<Localised>()) label->Show("WATCH AD");
  AdReady();
}

void HouseAdHandler::RemoveAdButton() {
  if (playAdButton) playAdButton->clicked.Clear();
  playAdButton = nullptr;
}

void HouseAdHandler::ShowRewardedAd() {
  if (!AdConsent::IsGiven([this] { ShowRewardedAd(); })) return;
  if (playAdButton) playAdButton->object().SetActive(false);
  AnalyticsManager::AdWatchStarted(platform, NameOf(channelToPlay), adView);
  StartRoutine(PlayRewarded(channelToPlay));
}

Routine HouseAdHandler::PlayRewarded(AdPlacement channel) {
  std::optional<LoadingView> loading(std::in_place);
  const auto earlier = Customer::Instance()->Get<WatchedAdverts>().TellKept();
  co_await loading->For(earlier);
  std::shared_ptr<const ShowAdvertRequest> shown;
  if (earlier.Ready()) shown = co_await Send<ShowAdvertRequest>(static_cast<int>(channel));
  loading.reset();
  if (!shown || !shown->succeeded) {
    if (playAdButton) playAdButton->object().SetActive(true);
    Failed(channel, shown ? shown->error : RWErrorResponse{.message = "given up"});
    co_return;
  }
  HouseAdvert& advert = Play();
  advert.seconds = shown->answer.seconds;
  advert.closed.Add(this, [this, channel] { Rewarded(channel); });
  AdWatchStarted();
}

void HouseAdHandler::ShowInterstitialAd() {
  if (!AdConsent::IsGiven([this] { ShowInterstitialAd(); })) return;
  AnalyticsManager::AdWatchStarted(platform, "Interstitial", "");
  if (Customer* player = Customer::Instance()) player->lastShownInterstitial = world().clock.UtcNow();
  MusicManager::Instance()->FadeToPause();
  Play().closed.Add(this, [this] {
    if (MusicManager* music = MusicManager::Instance()) music->FadeUp();
    InterstitialAdClosed();
  });
  InterstitialAdOpened();
}

void HouseAdHandler::Rewarded(AdPlacement channel) {
  AnalyticsManager::AdWatched(platform, NameOf(channel), adView);
  AdWatched();
  RemoveAdButton();
  StartRoutine(WaitForReward(channel));
}

// Also told to those who look after adverts.
void HouseAdHandler::Failed(AdPlacement channel, const RWErrorResponse& error) {
  AdWatchFailed();
  const Customer* player = Customer::Instance();
  if (!player) return;  // has signed out meanwhile
  AnalyticsManager::AdWatchFailed(platform, NameOf(channel), error.message);
  Services& services = Services::Current();
  std::string version = services.device.version;
  std::ranges::replace(version, '.', '-');
  const DataReference log = services.database.Reference("error_logs/ads/admob/watch");
  const std::string where = version + "/" + services.device.platform;
  log.Child(fmt::format("tally/{}/{}", where, error.code)).Increment();
  log.Child(fmt::format("detail/{}/{}", player->custId, where))
      .Push()
      .Set({{"message", error.message},
            {"code", error.code},
            {"cause", nullptr},
            {"platform", services.device.platform},
            {"appVersion", services.device.version},
            {"timestamp", {{".sv", "timestamp"}}}});
}

Routine HouseAdHandler::WaitForReward(AdPlacement channel) {
  const Ref<Customer> player(Customer::Instance());
  if (!player) co_return;
  const Currency& paid = PaidOn(channel);
  const int64_t before = player->*paid.balance;
  const Ref<Object> spinner = loadingSpinner;
  if (spinner) spinner->SetActive(true);
  std::optional<LoadingView> loading(std::in_place);
  const auto watched = player->Get<WatchedAdverts>().Tell(static_cast<int>(channel));
  co_await loading->For(watched);
  const bool isRefused = watched.Ready() && !watched.Value()->succeeded;
  const Answer<bool> updated;
  if (player && watched.Ready() && !isRefused) {
    CurrencyRequestWithRetry::UpdateCurrencyWithRetry(*this, paid.id, before, updated);
    co_await loading->For(updated);
  }
  loading.reset();
  if (!player) co_return;
  if (spinner) spinner->SetActive(false);
  if (updated.Ready() && updated.Value()) co_return AdCurrencyUpdated();
  if (isRefused) {
    Failed(channel, watched.Value()->error);
  } else {
    watched.Then(this, [](const auto&) { CustomerManager::Instance()->UpdateCustomerCurrency(); });
    CanvasOverlay::ShowErrorMessage(Localised::Of("Your ad has been tracked, please"));
  }
  AdCurrencyUpdateTimedOut();
}
