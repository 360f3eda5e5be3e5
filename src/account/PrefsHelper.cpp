#include "account/PrefsHelper.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"
#include "services/Services.h"

namespace {

void Write(const Customer& customer, const std::string& path, Json value) {
  Services::Current().database.Reference("prefs/" + customer.firebaseUID).Child(path).Set(std::move(value));
}

bool IsSet(FirebasePrefs::Flags FirebasePrefs::*flags, const std::string& key) {
  const Customer* customer = Customer::Instance();
  const bool* flag = customer ? (customer->prefs.*flags).Find(key) : nullptr;
  return flag && *flag;
}

// Returns whether there was anything to set.
bool Set(FirebasePrefs::Flags FirebasePrefs::*flags, const char* node, const std::string& key, bool value) {
  Customer* customer = Customer::Instance();
  if (!customer || key.empty()) return false;
  (customer->prefs.*flags)[key] = value;
  Write(*customer, std::string(node) + "/" + key, value);
  return true;
}

template <class T>
bool Set(T FirebasePrefs::*member, const char* node, T value) {
  Customer* customer = Customer::Instance();
  if (!customer) return false;
  customer->prefs.*member = value;
  Write(*customer, node, std::move(value));
  return true;
}

int64_t SecondsUntilNextReview(bool wasAsked) {
  const int days =
      RemoteConfigVariablesManager::GetIntVariable(wasAsked ? "reviewLongDays" : "reviewShortDays");
  return (days > 0 ? days : wasAsked ? 30 : 7) * 86'400LL;
}

}  // namespace

bool PrefsHelper::CheckTutorial(const std::string& task) { return IsSet(&FirebasePrefs::get_started, task); }

void PrefsHelper::SetGetStartedTaskComplete(const std::string& task) {
  if (Set(&FirebasePrefs::get_started, "get_started", task, true))
    AnalyticsManager::SendGenericAnalyticsEvent("get_started_task_complete", {{"task_name", task}});
}

void PrefsHelper::SetGetStartedComplete() {
  if (!Set(&FirebasePrefs::getStartedComplete, "getStartedComplete", true)) return;
  for (auto& [task, complete] : Customer::Instance()->prefs.get_started) complete = true;
  AnalyticsManager::SendGenericAnalyticsEvent("get_started_complete");
}

void PrefsHelper::SetTutorialComplete(const std::string& tutorial, bool complete) {
  Set(&FirebasePrefs::tutorial, "tutorial", tutorial, complete);
}

void PrefsHelper::SetTutorialGameComplete() {
  Set(&FirebasePrefs::tutorialGameComplete, "tutorialGameComplete", true);
}

bool PrefsHelper::DeckBuildingTutorialShown(const std::string& tutorial) {
  return IsSet(&FirebasePrefs::deck_building_tutorials, tutorial);
}
void PrefsHelper::SetDeckBuildingTutorialShown(const std::string& tutorial) {
  Set(&FirebasePrefs::deck_building_tutorials, "deck_building_tutorials", tutorial, true);
}

bool PrefsHelper::CardTutorialShown(const std::string& tutorial) {
  return IsSet(&FirebasePrefs::card_tutorials, tutorial);
}
void PrefsHelper::SetCardTutorialShown(const std::string& tutorial) {
  Set(&FirebasePrefs::card_tutorials, "card_tutorials", tutorial, true);
}

void PrefsHelper::SetOnboardingStep(int step) { Set(&FirebasePrefs::onboardingStep, "onboardingStep", step); }

void PrefsHelper::SetOnboardingComplete() {
  if (Set(&FirebasePrefs::onboardingComplete, "onboardingComplete", true))
    AnalyticsManager::SendAttributionEvent("af_tutorial_games_completed");
}

void PrefsHelper::SetLevelUpOfferEndTime(int64_t epochSeconds) {
  Set(&FirebasePrefs::levelupOfferTimestamp, "levelupOfferTimestamp", epochSeconds);
}
void PrefsHelper::SetLevelUpPopupRankShown(const std::string& rank) {
  Set(&FirebasePrefs::levelUpPopupShown, "levelUpPopupShown", rank);
}

void PrefsHelper::SetReviewedAppStatus(bool reviewed) {
  Customer* customer = Customer::Instance();
  if (!customer || customer->prefs.reviewedApp.reviewedAppStatus) return;
  auto& state = customer->prefs.reviewedApp;
  state.reviewedAppStatus = reviewed;
  Write(*customer, "reviewedApp/reviewedAppStatus", reviewed);
  if (reviewed) return;
  const bool wasAsked = state.nextAppReviewDate != 0;
  state.nextAppReviewDate = World::Current().clock.UtcSeconds() + SecondsUntilNextReview(wasAsked);
  Write(*customer, "reviewedApp/nextAppReviewDate", state.nextAppReviewDate);
}
