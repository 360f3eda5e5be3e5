#pragma once
#include "engine/ui/Graphic.h"

// A rounded rectangle: cards, buttons, frames, bars. `color` tints all of it.
//
//   <Panel fill="#24304F #141B30" radius="36" border="3" borderColor="#FFFFFF22" shadow="0 12 30"/>
class Panel : public Graphic {
 public:
  // Its rectangle is the object's; radii are cut to half the shorter side, so a large one makes a pill.
  Shape shape;

  void SetFill(const Color& plain) { shape.fill = Fill::Plain(plain); }
  void SetFill(const Fill& fill) { shape.fill = fill; }

  void Draw(DrawContext& context) override;
  Rect DrawnArea() const override;
  Mask MaskShape(DrawContext& context) const override;
  void Bind(Binder& bind) override;

 private:
  Corners Radii(const Rect& rect) const;
};
