#include "home/HomeScreenNotification.h"

#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/effects/FlashShineOccasionally.h"
#include "ui/effects/FloatAndWobbleTween.h"

namespace {
Registered<VFXHomeScreenNotificationWithDisabledImage> withImages;
Registered<VFXXPNotification> level;
Registered<VFXAlertsNotification> alerts;
}  // namespace

void VFXHomeScreenNotificationWithDisabledImage::Bind(Binder& bind) {
  bind("deactivatedButtonImage", deactivatedButtonImage)("activatedButtonImage", activatedButtonImage);
  canvasGroup = object().Get<CanvasGroup>();
}

void VFXHomeScreenNotificationWithDisabledImage::Switch(bool on) {
  activatedButtonImage->SetActive(on);
  deactivatedButtonImage->SetActive(!on);
  if (canvasGroup) canvasGroup->takesInput = on;
}

void VFXXPNotification::Bind(Binder& bind) {
  VFXHomeScreenNotificationWithDisabledImage::Bind(bind);
  bind("activationParticles", activationParticles)("levelLabel", textWobbleAnimationTween);
  bind("rewardLabel", progressTextAnimationTween)("rewardLabel", rewardLabel);
}

void VFXXPNotification::ShowRewards(int count) {
  rewardLabel->SetText(std::to_string(count));
  count > 0 ? ActivateEffect() : DeactivateEffect();
}

void VFXXPNotification::ActivateEffect() {
  Switch(true);
  activationParticles->SetActive(true);
  textWobbleAnimationTween->Play();
  progressTextAnimationTween->Play();
}

void VFXXPNotification::DeactivateEffect() {
  Switch(false);
  activationParticles->SetActive(false);
  textWobbleAnimationTween->Stop();
  progressTextAnimationTween->Stop();
}

void VFXAlertsNotification::Bind(Binder& bind) {
  bind("badge", badge)("label", label);
  shine = badge->Get<FlashShineOccasionally>();
}

void VFXAlertsNotification::SetUnread(int count) {
  label->SetText(count > 99 ? "99+" : std::to_string(count));
}

void VFXAlertsNotification::ActivateEffect() {
  const bool isNew = !badge->ActiveSelf();
  badge->SetActive(true);
  if (isNew) {
    KillTweens(badge);
    badge->rect.SetScale(0);
    TweenTo(badge, Property::Scale, 1, 0.4).Ease(Easing::OutBack);
  }
  if (shine) shine->StartFlashesAnimation();
  activated();
}

void VFXAlertsNotification::DeactivateEffect() {
  if (shine) shine->StopFlashes();
  badge->SetActive(false);
}
