#include "launch/PlayerLoading.h"

#include "account/AccountRequests.h"
#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/LoadingBar.h"
#include "app/Localised.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardSummaryManager.h"
#include "links/PushNotificationHandler.h"
#include "services/Services.h"

namespace {

Answer<DataSnapshot> Read(const std::string& path) {
  return Services::Current().database.Reference(path).Read();
}

Json ValueOf(const DataSnapshot& snapshot) {
  if (snapshot.unanswered) throw CustomerManager::NoAnswer(snapshot.error);
  return snapshot.value;
}

void RequireAnswer(const RWGenericRequest& request) {
  if (!request.succeeded && request.error.code == 0) throw CustomerManager::NoAnswer(request.error.message);
}

Routine UpdateCatalogue(Customer&) {
  bool& languageChanged = AppStaticData::Get().hasNewPlayerChangedLanguage;
  co_await DatabaseUpdater{.loadingBar = CustomerManager::Instance()->loadingBar,
                           .fullFetch = std::exchange(languageChanged, false)}
      .Run();
}

Routine LoadOwnedCards(Customer& customer) {
  const Answer<bool> loaded;
  customer.Get<CardSummaryManager>().GetCardSummary(loaded);
  co_await loaded;
}

Routine LoadOwnedCosmetics(Customer&) { RequireAnswer(*co_await Send<NonConOwnedRequest>()); }

Routine LoadStatus(Customer& customer) {
  const auto profile = Read("cust_profiles/" + customer.custId);
  const Answer<bool> status;
  CustomerManager::Instance()->GetStatusUser(status);
  RequireAnswer(*co_await Send<CurrencyRequest>());
  co_await status;
  if (const Json value = ValueOf(co_await profile); !value.is_null())
    customer.custProfile = FromJson<CustProfile>(value);
}

// Without one the player is a guest by name.
Routine LoadNickname(Customer& customer) {
  const auto summary = co_await Send<GetCustomerSummaryRequest>(customer.custId);
  RequireAnswer(*summary);
  if (!summary->answer.nickname.empty()) customer.SetNickname(summary->answer.nickname);
}

Routine LoadPreferences(Customer& customer) {
  customer.prefs = FromJson<FirebasePrefs>(ValueOf(co_await Read("prefs/" + customer.firebaseUID)));
}

Routine LoadFavourites(Customer& customer) {
  const Json favourites = ValueOf(co_await Read("favourites/" + customer.custId));
  customer.favouriteCmids.clear();
  for (const auto& [card, favourite] : FromJson<OrderedMap<int, bool>>(favourites)) {
    if (favourite) customer.favouriteCmids.push_back(card);
  }
}

Routine PrepareNotifications(Customer&) {
  PushNotificationHandler::TagPlayer();
  co_return;
}

constexpr PlayerLoading::Step steps[] = {
    {"load_card_models", 0.24f, "", UpdateCatalogue},
    {"load_card_summary", 0.62f, "Worshipping Gods", LoadOwnedCards},
    {"load_owned_cosmetics", 0.64f, "", LoadOwnedCosmetics},
    {"load_customer_status", 0.66f, "", LoadStatus},
    {"load_nickname", 0.72f, "", LoadNickname},
    {"load_preferences", 0.76f, "Finding Your Place", LoadPreferences},
    {"load_favourites", 0.82f, "Polishing Your Favourites", LoadFavourites},
    {"set_notification_channels", 0.96f, "", PrepareNotifications},
};

Routine RunStep(const PlayerLoading::Step& step, Customer& customer) {
  try {
    co_await step.run(customer);
  } catch (const CustomerManager::NoAnswer&) {
    throw;
  } catch (const std::exception& error) {
    LogError("Loading the player, {}: {}", step.name, error.what());
  }
}

}  // namespace

Routine PlayerLoading::Run(Customer& customer, Ref<LoadingBar> loadingBar) {
  for (const Step& step : steps) {
    AnalyticsManager::PlayerLoadingStep(step.name);
    if (loadingBar) loadingBar->UpdateLoadingBar(step.progress, Localised::Of(step.text));
    co_await RunStep(step, customer);
  }
  if (loadingBar) loadingBar->UpdateLoadingBar(1);
}
