#pragma once
#include "engine/ui/Graphic.h"

// Blurs what lies behind it and lays its colour over that; without a blur it only dims. It also keeps touches
// from what it covers.
class Backdrop : public Graphic {
 public:
  Backdrop() { color = Color::Black(0.6f); }
  float blur = 0;  // units

  void Draw(DrawContext& context) override;
  void Bind(Binder& bind) override;
};
