#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"

// The look of the button that ends the turn: it stays down, and turns grey, while there is nothing to end.
class EndTurnButtonTweenController : public Component {
 public:
  void PlayPressDownTween();
  void PlayGoBackUpTween();
  bool IsPressed() const { return isPressed; }

  void Bind(Binder& bind) override;
  void Awake() override { Press(true); }

 private:
  Ref<Panel> buttonImage;
  bool isPressed = false;

  void Press(bool down);
};
