#pragma once
#include "engine/core/Object.h"
#include "engine/core/Tween.h"

// Slides a screen between views that lie side by side: the children of its object.
class GenericCameraController : public Component {
 public:
  void MainButtonPressed() { SlideTo(0); }
  void SecondViewButtonPressed() { SlideTo(1); }
  void ThirdViewButtonPressed() { SlideTo(2); }
  int CurrentView() const { return current; }

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  int current = 0;
  Tween slide;
  void SlideTo(int view);
};
