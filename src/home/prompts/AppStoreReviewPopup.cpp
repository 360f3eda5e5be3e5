#include "home/prompts/AppStoreReviewPopup.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/StorePage.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "settings/SendMailCrossPlatform.h"

namespace {
Registered<AppStoreReviewPopup> registered;
}

bool AppStoreReviewPopup::IsDue(const Customer& player) {
  const auto& state = player.prefs.reviewedApp;
  if (!player.prefs.getStartedComplete || state.reviewedAppStatus) return false;
  if (state.nextAppReviewDate > 0) return World::Current().clock.UtcSeconds() > state.nextAppReviewDate;
  return player.gameWins >= state.thresholdForPrompt;
}

void AppStoreReviewPopup::Bind(Binder& bind) {
  bind("question", question)("emailInsteadPopup", emailInsteadPopup);
  bind.Action("ReviewAppButtonPressed", &AppStoreReviewPopup::ReviewAppButtonPressed);
  bind.Action("NotNowButtonPressed", &AppStoreReviewPopup::NotNowButtonPressed);
  bind.Action("ShowEmailView", &AppStoreReviewPopup::ShowEmailView);
  bind.Action("EmailNotNowButtonPressed", [this](Object&) { Finish(false); });
  bind.Action("DontAskAgainButtonPressed", [this](Object&) { Finish(true); });
}

void AppStoreReviewPopup::ReviewAppButtonPressed() {
  if (!StorePage::Open()) return LogWarning("Unable to open the store's page");
  Finish(true);
}

void AppStoreReviewPopup::NotNowButtonPressed() {
  question->SetActive(false);
  emailInsteadPopup->SetActive(true);
}

void AppStoreReviewPopup::ShowEmailView() {
  const Customer* player = Customer::Instance();
  const Device& device = Services::Current().device;
  SendMailCrossPlatform::SendEmail(
      AppStaticData::Get().configuration.supportEmail, Localised::Of("What could be better"),
      fmt::format("Customer Nickname: {} \nCustomer ID: {} \nDevice: {} \nApp Version: {} \n",
                  player->HasNickname() ? player->nickname() : "Guest User", player->custId, device.name,
                  device.version));
  Finish(false);
}

void AppStoreReviewPopup::Finish(bool forGood) {
  PrefsHelper::SetReviewedAppStatus(forGood);
  Close();
}
