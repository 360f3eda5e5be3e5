#include "battle/view/effects/HalloweenDecorations.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<HalloweenEyesBlinkTweens> eyes;
Registered<HalloweenSpiderAnimationController> spiders;
Registered<FloatAndWobbleTweenHalloweenBatTransition> bats;
}  // namespace

void HalloweenEyesBlinkTweens::Bind(Binder& bind) {
  bind.Value("blinkInterval", blinkInterval).Value("blinkSpeed", blinkSpeed);
  eyesImage = object().Get<Image>();
  speed = Chance().Between(blinkSpeed.x, blinkSpeed.y);
}

void HalloweenEyesBlinkTweens::Blink() {
  constexpr double twice = 0.1;  // its chance
  KillTweens(eyesImage);
  TweenTo(eyesImage, Property::Fill, 0, speed)
      .Delay(Chance().Between(blinkInterval.x, blinkInterval.y))
      .Ease(Easing::Linear)
      .Loops(Chance().Fraction() < twice ? 4 : 2, Loop::ThereAndBack)
      .OnComplete([this] { Blink(); });
}

void HalloweenSpiderAnimationController::Bind(Binder&) { animator = object().Get<Clips>(); }

void FloatAndWobbleTweenHalloweenBatTransition::OnEnable() {
  if (startPoint) object().rect.SetAnchoredPosition(*startPoint);
  startPoint = object().rect.AnchoredPosition();
  FloatAndWobbleTween::OnEnable();
}

Vec2 FloatAndWobbleTweenHalloweenBatTransition::SelectAdjustmentPosition() {
  return object().rect.AnchoredPosition() + adjustmentMovementRange;
}
