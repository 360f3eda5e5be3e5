#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"

// The look of the button that ends the turn: it stays down, and turns grey, while there is nothing to end.
class EndTurnButtonTweenController : public Component {
 public:
  void PlayPressDownTween();
  void PlayGoBackUpTween();
  bool IsPressed() const { return isPressed; }

  void Bind(Binder& bind) override;

 private:
  Ref<Panel> buttonImage;
  Ref<Text> buttonText;
  Tween pressDownTween;
  Timer recolouring;
  bool isPressed = false;

  void Press(bool down);
};
