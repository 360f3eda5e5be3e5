#pragma once
#include "engine/ui/Clips.h"
#include "engine/ui/Image.h"
#include "ui/effects/FloatAndWobbleTween.h"

// Eyes in the dark that blink now and then, sometimes twice.
class HalloweenEyesBlinkTweens : public Component {
 public:
  void Bind(Binder& bind) override;
  void OnEnable() override { Blink(); }

 private:
  Ref<Image> eyesImage;
  Vec2 blinkInterval{0, 10}, blinkSpeed{0.1f, 0.4f};  // least and most seconds
  double speed = 0;                                   // of these eyes

  void Blink();
};

// Spiders that let themselves down on either side.
class HalloweenSpiderAnimationController : public Component {
 public:
  void ShowLeftSpider() { animator->SetTrigger("LeftSpider"); }
  void ShowRightSpider() { animator->SetTrigger("RightSpider"); }
  void Bind(Binder& bind) override;

 private:
  Ref<Clips> animator;
};

// A bat that flutters away, ever further, and begins anew when it is shown again.
class FloatAndWobbleTweenHalloweenBatTransition : public FloatAndWobbleTween {
 public:
  void OnEnable() override;
  Vec2 SelectAdjustmentPosition() override;

 private:
  std::optional<Vec2> startPoint;
};
