#include "social/referrals/ReferralCodeViewController.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "social/referrals/InviteViewController.h"
#include "social/referrals/ReferralRewardRequests.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<ReferralCodeViewController> registered;
constexpr size_t shortest = 6;
}  // namespace

void ReferralCodeViewController::Open() {
  if (CustomerManager::Instance()->IsGuest())
    return CreateAccountPopup::Open(&ReferralCodeViewController::Open, "Register to use a friend's code!");
  CanvasOverlay::Instance()->Open<ReferralCodeViewController>("Referrals/ReferralCodeView");
}

void ReferralCodeViewController::OpenOrExplain() {
  if (CustomerManager::Instance()->MayEnterReferralCode()) return Open();
  const int64_t end = Customer::Instance()->custProfile.enterReferralCodeTimestamp;
  BasicPopupController::Tell(Localised::Of("Enter a code"),
                             Localised::Of(World::Current().clock.UtcSeconds() < end
                                               ? "You've already entered a friend's code."
                                               : "A friend's code counts in the first three days only."));
}

void ReferralCodeViewController::Offer() {
  if (CustomerManager::Instance()->MayEnterReferralCode()) Open();
}

void ReferralCodeViewController::Bind(Binder& bind) {
  bind("inputField", inputField)("submitButton", submitButton)("loadingSpinner", loadingSpinner);
  bind("hintLabel", hintLabel)("messageLabel", messageLabel);
  bind.Action("InputFieldValueChanged", &ReferralCodeViewController::InputFieldValueChanged);
  bind.Action("SubmitButtonPressed", &ReferralCodeViewController::SubmitButtonPressed);
  bind.Action("SkipButtonPressed", &ReferralCodeViewController::SkipButtonPressed);
}

void ReferralCodeViewController::Awake() {
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (path.starts_with("rewards/referral/tiered/register/")) Close();
  });
}

void ReferralCodeViewController::Opened() {
  inputField->SetText(CustomerManager::Instance()->GetReferrersCode());
  InputFieldValueChanged();
}

void ReferralCodeViewController::InputFieldValueChanged() {
  Tell("");
  submitButton->SetInteractable(TypedCode(inputField->GetText()).size() >= shortest);
}

void ReferralCodeViewController::SubmitButtonPressed() {
  if (!submitButton->Interactable()) return;
  submitButton->SetInteractable(false);
  loadingSpinner->SetActive(true);
  Send<ReferralTierRegisterRequest>(TypedCode(inputField->GetText()))
      .Then(this, [this, loading = LoadingView()](const auto& request) {
        loadingSpinner->SetActive(false);
        submitButton->SetInteractable(true);
        if (!request->HasAnswer()) return;  // told already
        if (!request->succeeded) return Tell(request->GetErrorMessage(request->error));
        InviteViewController::OpenPack(request->answer);
        Close();
      });
}

// Three more days to think of it.
void ReferralCodeViewController::SkipButtonPressed() {
  CustomerManager::Instance()->OpenReferralWindow();
  const Object* button = World::Current().scenes.ActiveRoot()->Find("friendCodeButton");
  button && button->ActiveInHierarchy() ? FlyInto(*button) : Close();
}

// There it will be found.
void ReferralCodeViewController::FlyInto(const Object& button) {
  constexpr double seconds = 0.35;
  if (!BeginClosing()) return;
  const Vec2 place = button.rect.WorldRect().Center();
  TweenTo(panel, Property::Position, Vec3{place.x, place.y, panel->rect.Position().z}, seconds)
      .Ease(Easing::InOutSine);
  TweenTo(panel, Property::Scale, 0, seconds).Ease(Easing::InQuad).OnComplete([this] { Gone(); });
  TweenTo(object().Get<CanvasGroup>(), Property::Opacity, 0, 0.15).Delay(seconds - 0.15);
}

void ReferralCodeViewController::Tell(const std::string& problem) {
  messageLabel->SetText(problem);
  hintLabel->object().SetActive(problem.empty());
}
