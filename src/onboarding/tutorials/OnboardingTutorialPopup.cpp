#include "onboarding/tutorials/OnboardingTutorialPopup.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<OnboardingTutorialPopup> registered;

// By TUTORIAL: the flag among the player's tutorials, which is false while the popup is due.
constexpr struct {
  const char *flag, *layout;
} tutorials[] = {{"deck_building", "Onboarding/CardsTutorial"},
                 {"", "Onboarding/DecksTutorial"},
                 {"deck_building", "Onboarding/DeckTutorial"},
                 {"deck_building", "Onboarding/TradingTutorial"},
                 {"collection_tutorial", "Onboarding/CollectionTutorial"},
                 {"fusion_collection_tutorial", "Onboarding/FusionTutorial"}};

// Trades open long after the first run, to older players too: that they are explained is kept on the device.
std::string TradingKey(const Customer& player) { return player.custId + "_show_tutorial_popup_TRADING"; }

bool IsDue(OnboardingTutorialPopup::TUTORIAL tutorial, const Customer& player) {
  if (tutorial == OnboardingTutorialPopup::TUTORIAL::TRADING)
    return Services::Current().preferences.GetInt(TradingKey(player), 1) == 1;
  const bool* understood = player.prefs.tutorial.Find(tutorials[static_cast<size_t>(tutorial)].flag);
  return understood && !*understood;
}

}  // namespace

void OnboardingTutorialPopup::OfferAll() {
  for (const auto& each : tutorials) PrefsHelper::SetTutorialComplete(each.flag, false);
  PrefsHelper::SetTutorialComplete("pre_game_tutorial", false);
}

void OnboardingTutorialPopup::CheckToShow(TUTORIAL tutorial) {
  const Customer* player = Customer::Instance();
  if (player && IsDue(tutorial, *player)) Open(tutorial);
}

void OnboardingTutorialPopup::Open(TUTORIAL tutorial) {
  CanvasOverlay::Instance()
      ->Open<OnboardingTutorialPopup>(tutorials[static_cast<size_t>(tutorial)].layout)
      .tutorial = tutorial;
}

void OnboardingTutorialPopup::Bind(Binder& bind) {
  bind.Action("DontShowPopupAgain", &OnboardingTutorialPopup::DontShowPopupAgain);
  bind.Action("CloseButtonPressed", &OnboardingTutorialPopup::Close);
}

void OnboardingTutorialPopup::DontShowPopupAgain() {
  PrefsHelper::SetTutorialComplete(tutorials[static_cast<size_t>(tutorial)].flag, true);
  if (tutorial == TUTORIAL::TRADING)
    Services::Current().preferences.SetInt(TradingKey(*Customer::Instance()), 0);
  Close();
}
