#include "battle/view/EndTurnButtonTweenController.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<EndTurnButtonTweenController> registered;
}

void EndTurnButtonTweenController::Bind(Binder& bind) {
  bind("buttonImage", buttonImage)("buttonText", buttonText);
}

void EndTurnButtonTweenController::PlayPressDownTween() {
  if (!isPressed) Press(true);
}

void EndTurnButtonTweenController::PlayGoBackUpTween() {
  if (isPressed) Press(false);
}

void EndTurnButtonTweenController::Press(bool down) {
  constexpr double animationTime = 0.4;
  constexpr float depth = 10;
  isPressed = down;
  object().Get<Button>()->SetInteractable(!down);
  pressDownTween.Kill();
  pressDownTween = TweenTo(*buttonImage, Property::AnchoredY, down ? -depth : 0, animationTime / 2);
  recolouring.Cancel();
  recolouring = After(animationTime, [this, down] {
    buttonImage->color = buttonText->color = down ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White();
  });
}
