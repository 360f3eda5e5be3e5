#pragma once
#include "engine/core/Binder.h"
#include "engine/ui/Pointer.h"

// Multiplies a value that others set too, and gives it back as they left it.
class Emphasis {
 public:
  float Apply(float current, float factor) {
    if (current != written) own = current;
    return written = own * factor;
  }

 private:
  float own = 1, written = 1;
};

// What all controls share: whether they can be used, and the spring under the finger. One that can't be used
// is faint, and takes the touches that it gets without doing anything.
class Control : public Component, public PressHandler {
 public:
  bool Interactable() const { return interactable; }
  void SetInteractable(bool value);
  // What it does can't be taken back: a finger that was tapping here before it came doesn't mean it.
  bool costs = false;
  // Its press is over, and it has its own size at once.
  virtual void LetGo();

  void Bind(Binder& bind) override;
  void Awake() override;
  void Update() override;
  void OnDisable() override { LetGo(); }
  void OnPointerDown(Pointer&) override;
  void OnPointerUp(Pointer&) override;

 protected:
  float pressedScale = 1;  // of its size while a finger is on it
  float disabledOpacity = 0.45f;

 private:
  void ShowInteractable();
  void ApplyScale();

  bool interactable = true, pressed = false;
  float scale = 1, speed = 0;  // of the spring
  Emphasis across, up, opacity;
};
