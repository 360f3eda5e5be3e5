#include "onboarding/OnboardingTutorialPopup.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<OnboardingTutorialPopup> registered;

// By TUTORIAL: the flag among the player's tutorials, which is false while the popup is due.
constexpr struct {
  const char *flag, *layout;
} tutorials[] = {{"collection_tutorial", "Onboarding/CollectionTutorial"},
                 {"fusion_collection_tutorial", "Onboarding/FusionTutorial"}};

}  // namespace

void OnboardingTutorialPopup::OfferAll() {
  for (const auto& each : tutorials) PrefsHelper::SetTutorialComplete(each.flag, false);
}

void OnboardingTutorialPopup::CheckToShow(TUTORIAL tutorial) {
  const auto& [flag, layout] = tutorials[static_cast<size_t>(tutorial)];
  const Customer* player = Customer::Instance();
  const bool* understood = player ? player->prefs.tutorial.Find(flag) : nullptr;
  if (understood && !*understood)
    CanvasOverlay::Instance()->Open<OnboardingTutorialPopup>(layout).tutorial = tutorial;
}

void OnboardingTutorialPopup::Bind(Binder& bind) {
  bind.Action("DontShowPopupAgain", &OnboardingTutorialPopup::DontShowPopupAgain);
  bind.Action("CloseButtonPressed", &OnboardingTutorialPopup::Close);
}

void OnboardingTutorialPopup::DontShowPopupAgain() {
  PrefsHelper::SetTutorialComplete(tutorials[static_cast<size_t>(tutorial)].flag, true);
  Close();
}
