#pragma once
#include "engine/core/Object.h"

class Button;

// Beside the way out of a pack that the wheel gave: an advert that brings another spin.
class SpinAgainOffer : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Button> spinAgainButton;
  Ref<Object> adSpinner;
  void Offer();
};
