#include "battle/view/EndTurnButtonTweenController.h"

#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<EndTurnButtonTweenController> registered;
}

void EndTurnButtonTweenController::Bind(Binder& bind) { bind("buttonImage", buttonImage); }

void EndTurnButtonTweenController::PlayPressDownTween() {
  if (!isPressed) Press(true);
}

void EndTurnButtonTweenController::PlayGoBackUpTween() {
  if (isPressed) Press(false);
}

void EndTurnButtonTweenController::Press(bool down) {
  constexpr double animationTime = 0.2;
  constexpr float depth = 10;
  isPressed = down;
  object().Get<Button>()->SetInteractable(!down);
  KillTweens(*buttonImage);
  TweenTo(*buttonImage, Property::AnchoredY, down ? -depth : 0, animationTime);
  buttonImage->color = down ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White();
}
