#pragma once
#include "engine/core/Component.h"

class CanvasGroup;
class Text;
class FlashShineOccasionally;
class FloatAndWobbleTween;

// What makes a button of the home screen call for the player.
class VFXHomeScreenNotification : public Component {
 public:
  virtual void ActivateEffect() = 0;
  virtual void DeactivateEffect() = 0;
};

// One whose button has a picture for each of the two states.
class VFXHomeScreenNotificationWithDisabledImage : public VFXHomeScreenNotification {
 public:
  Ref<Object> deactivatedButtonImage, activatedButtonImage;
  Ref<CanvasGroup> canvasGroup;

  void ActivateEffect() override { Switch(true); }
  void DeactivateEffect() override { Switch(false); }
  void Bind(Binder& bind) override;

 protected:
  void Switch(bool on);
};

// The player's level, while rewards of levels wait to be claimed.
class VFXXPNotification : public VFXHomeScreenNotificationWithDisabledImage {
 public:
  void ActivateEffect() override;
  void DeactivateEffect() override;
  void ShowRewards(int count);
  void Bind(Binder& bind) override;

 private:
  Ref<Object> activationParticles;
  Ref<Text> rewardLabel;
  Ref<FloatAndWobbleTween> textWobbleAnimationTween, progressTextAnimationTween;
};

// The number of unread alerts on its badge.
class VFXAlertsNotification : public VFXHomeScreenNotification {
 public:
  Event<> activated;  // a badge that sums up several counts anew

  void SetUnread(int count);
  void ActivateEffect() override;
  void DeactivateEffect() override;
  void Bind(Binder& bind) override;

 private:
  Ref<Object> badge;
  Ref<Text> label;
  Ref<FlashShineOccasionally> shine;
};
