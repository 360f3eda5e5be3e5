#pragma once
#include "engine/core/Object.h"

// Keeps the offsets of its object in proportion where it lies in a part of the screen that is smaller than
// the whole, such as the area that the notch leaves free.
class ShieldPositioner : public Component {
 public:
  void Awake() override;
  void Update() override;

 private:
  Ref<Object> mainCanvas, safeCanvas;
  Vec2 lastYUpdate;
};
