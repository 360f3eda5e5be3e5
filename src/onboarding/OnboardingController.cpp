#include "onboarding/OnboardingController.h"

#include "account/AccountRequests.h"
#include "account/PrefsHelper.h"
#include "account/SignOut.h"
#include "app/AnalyticsManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/TextField.h"
#include "onboarding/OnboardingCompletePopupController.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<OnboardingController> registered;
Registered<OnboardingCreateNickname> nicknames;

void Report(const char* event, const char* step) {
  AnalyticsManager::SendGenericAnalyticsEvent(event);
  AnalyticsManager::SendGenericAnalyticsEvent("onboarding_step", {{"step_name", step}});
}

}  // namespace

void OnboardingController::Bind(Binder& bind) {
  bind("avatarObject", avatarObject)("nicknameObject", nicknameObject);
  bind.Action("LoginButtonPressed", [](Object&) { SignOut::Ask(); });
  bind.Action("CloseScene", &OnboardingController::CloseScene);
}

void OnboardingController::Start() {
  const Customer& player = *Customer::Instance();
  Services::Current().preferences.SetInt(player.custId + "_visited_get_started", 1);
  UpdateViewsForCurrentStep(player.prefs.onboardingStep);
}

void OnboardingController::UpdateTutorialStep(int step) {
  PrefsHelper::SetOnboardingStep(step);
  UpdateViewsForCurrentStep(step);
}

void OnboardingController::UpdateViewsForCurrentStep(int step) {
  if (step == Nickname && Customer::Instance()->HasNickname()) return UpdateTutorialStep(Done);
  world().Get<SceneChange>().Begin();
  avatarObject->SetActive(step == Avatar);
  nicknameObject->SetActive(step == Nickname);
  if (step == Avatar) {
    Report("Onboarding_4_Avatar_Screen_Shown", "avatarShown");
  } else if (step == Nickname) {
    Report("Onboarding_4_Avatar_Chosen", "avatarChosen");
    Report("Onboarding_2_Nickname_Screen_Shown", "nicknameScreenShown");
  } else {
    if (step == Done) Report("Onboarding_3_Nickname_Chosen", "nicknameChosen");
    CloseScene();
  }
}

void OnboardingController::CloseScene() { HomeScreenSceneLoader::LoadHomeScreen(); }

// --- The name ---

void OnboardingCreateNickname::Bind(Binder& bind) {
  CreateNickname::Bind(bind);
  bind("hintLabel", hintLabel)("avatarImage", avatarImage);
  bind.Action("NextPressed", [this](Object&) { SavePressed(); });
  bind.Action("NotNowPressed", &OnboardingCreateNickname::NotNowPressed);
}

void OnboardingCreateNickname::Opened() {
  CreateNickname::Opened();
  ImageManager::LoadImageForKey(AvatarHelper::PictureOf(Customer::Instance()->custProfile.avatar),
                                avatarImage->Get<TarvoRawImage>());
  nicknameInputField->TakeFocus();
  nicknameUpdated.Add(this, [this] {
    object().GetInParent<OnboardingController>()->UpdateTutorialStep(OnboardingController::Done);
    OnboardingCompletePopupController::Open();
  });
}

// In the place of the hint.
void OnboardingCreateNickname::ShowError(const std::string& text) {
  CreateNickname::ShowError(text);
  hintLabel->SetActive(text.empty());
  if (!text.empty()) Shake(nicknameInputField->object(), Property::Position, {12, 0, 0}, 0.35);
}

void OnboardingCreateNickname::NotNowPressed() { object().GetInParent<OnboardingController>()->CloseScene(); }
