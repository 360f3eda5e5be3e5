#pragma once
#include "engine/ui/Button.h"

// Tells a tap from a long press. A press that was held is no click any more.
class HoldButton : public Button {
 public:
  float holdTime = 0.5f;  // seconds until it counts as held
  float repeatTime = 0;   // held again each time that this passes; 0 for once

  Event<> pressStarted, released, held;  // in layouts: press, release, hold

  float Progress() const;  // towards being held, 0 to 1

  void Bind(Binder& bind) override;
  void Update() override;
  void OnPointerDown(Pointer&) override;
  void OnPointerUp(Pointer&) override;
  void OnPointerClick(Pointer&) override;
  void LetGo() override;

 private:
  void Release();

  double pressTime = 0, nextHold = 0;
  bool down = false, wasHeld = false;
};
