#include "account/PlayerLoading.h"

#include "account/CurrencyRequest.h"
#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "account/GetCustomerSummaryRequest.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/LoadingBar.h"
#include "app/Localised.h"
#include "app/PushNotificationHandler.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardSummaryManager.h"
#include "services/Services.h"

namespace {

std::shared_ptr<DataRead> Read(const std::string& path) {
  return Services::Current().database.Reference(path).Read();
}

const Json& ValueOf(const DataRead& read) {
  if (read.snapshot.unanswered) throw PlayerLoading::NoAnswer(read.snapshot.error);
  return read.snapshot.value;
}

void RequireAnswer(const RWGenericRequest& request) {
  if (!request.succeeded && request.error.code == 0) throw PlayerLoading::NoAnswer(request.error.message);
}

Routine UpdateCatalogue(Customer&) {
  bool& languageChanged = AppStaticData::Get().hasNewPlayerChangedLanguage;
  co_await DatabaseUpdater{.loadingBar = CustomerManager::Instance()->loadingBar,
                           .fullFetch = std::exchange(languageChanged, false)}
      .Run();
}

Routine LoadOwnedCards(Customer& customer) {
  const auto cards = std::make_shared<CardSummaryManager>(customer.custId, customer.firebaseUID);
  CardSummaryManager::SetInstance(cards);
  const auto done = std::make_shared<bool>(false);
  cards->GetCardSummary([done](bool) { *done = true; });
  co_await Until([done] { return *done; });
}

Routine LoadStatus(Customer& customer) {
  const auto profile = Read("cust_profiles/" + customer.custId);
  const auto done = std::make_shared<bool>(false);
  CustomerManager::Instance()->GetStatusUser([done](bool) { *done = true; });
  CurrencyRequest currency;
  co_await currency.UpdateCurrency(customer.custId);
  RequireAnswer(currency);
  if (currency.succeeded) customer.UpdateBalances(currency.balances);
  co_await Until([profile, done] { return *done && profile->done; });
  if (const Json& value = ValueOf(*profile); !value.is_null())
    customer.custProfile = FromJson<CustProfile>(value);
}

// Without one the player is a guest by name.
Routine LoadNickname(Customer& customer) {
  GetCustomerSummaryRequest summary;
  co_await summary.GetCustomerSummary(customer.custId);
  RequireAnswer(summary);
  if (summary.succeeded && !summary.customerSummary.nickname.empty())
    customer.SetNickname(summary.customerSummary.nickname);
}

Routine LoadPreferences(Customer& customer) {
  const auto read = Read("prefs/" + customer.firebaseUID);
  co_await Until([read] { return read->done; });
  customer.prefs = FromJson<FirebasePrefs>(ValueOf(*read));
}

Routine LoadFavourites(Customer& customer) {
  const auto read = Read("favourites/" + customer.custId);
  co_await Until([read] { return read->done; });
  customer.favouriteCmids.clear();
  for (const auto& [card, favourite] : FromJson<OrderedMap<int, bool>>(ValueOf(*read))) {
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
    {"load_customer_status", 0.66f, "", LoadStatus},
    {"load_nickname", 0.72f, "", LoadNickname},
    {"load_preferences", 0.76f, "Finding Your Place", LoadPreferences},
    {"load_favourites", 0.82f, "Polishing Your Favourites", LoadFavourites},
    {"set_notification_channels", 0.96f, "", PrepareNotifications},
};

Routine RunStep(const PlayerLoading::Step& step, Customer& customer) {
  try {
    co_await step.run(customer);
  } catch (const PlayerLoading::NoAnswer&) {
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
