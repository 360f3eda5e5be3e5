#pragma once
#include "engine/core/Tween.h"

// The player's hand, large to play from, or small to leave the room to the table. A tap on the small hand
// makes it large again.
class HandResizer : public Component {
 public:
  Event<> resized;  // with every step of the way

  void TappedHand() { SetLarge(true); }
  void ResetHandSizeButtonPressed() { SetLarge(false); }
  bool HandIsLarge() const { return handIsLarge; }
  // The height that the small hand leaves to others.
  float Freed() const;

  void Bind(Binder& bind) override;

 private:
  static constexpr float smallScale = 0.6f;

  Ref<Object> hand, resetHandSizeButton;
  bool handIsLarge = true;
  float size = 1;
  Tween resizing;

  void SetLarge(bool large);
};
