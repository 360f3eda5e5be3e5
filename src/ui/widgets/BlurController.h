#pragma once
#include "engine/core/Object.h"

class Backdrop;

// The layer that blurs a whole screen behind a panel. What is to stay sharp lies on it or after it.
class BlurController : public Component {
 public:
  void Blur();
  void UnBlur();
  void UnBlurImmediate();

  void Bind(Binder& bind) override;

 private:
  Ref<Backdrop> layer;
  void FadeTo(float weight, double seconds);
};
