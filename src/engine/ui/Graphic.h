#pragma once
#include "engine/core/Binder.h"
#include "engine/core/Component.h"
#include "engine/draw/DisplayList.h"

// The roles of components that every walk over the tree asks for; see Component::marks.
enum ComponentMark : uint8_t {
  DrawsMark = 1,      // a Graphic
  SurroundsMark = 2,  // a Canvas, CanvasGroup or MaskArea: changes how all below it is drawn
  ArrangesMark = 4,   // an Arranger
};

// What a graphic needs to put itself on the screen.
struct DrawContext {
  DisplayList& list;
  Matrix transform;   // from the object's own space, but with y DOWN from its pivot, to screen pixels
  float pixels = 1;   // screen pixels for one unit of the canvas: the size to rasterise text and pictures at
  float opacity = 1;  // of all groups around it

  Paint MakePaint(TexturePtr texture = {}) const {
    return {.transform = transform, .texture = std::move(texture), .opacity = opacity};
  }
};

// A component that can be seen. Its rectangle, in the drawing's y-down space, is DrawRect().
class Graphic : public Component {
 public:
  Graphic() { marks |= DrawsMark; }

  Color color = Color::White();
  bool takesTouches = true;  // false lets the pointer through to what lies below

  virtual void Draw(DrawContext& context) = 0;
  // In own space (y up, from the pivot); asked only for points inside the rectangle.
  virtual bool Hit(Vec2) const { return true; }
  Rect DrawRect() const;
  // All that it may draw on (shadows, text that runs over): it is left out while this is off the screen.
  virtual Rect DrawnArea() const { return DrawRect(); }
  // The shape that it lends to a mask on the same object.
  virtual Mask MaskShape(DrawContext& context) const { return {context.transform, DrawRect()}; }

  void Bind(Binder& bind) override { bind.Value("color", color).Value("takesTouches", takesTouches); }
};

// Gives a size that its content asks for; the layout groups read it from any component of an object.
class LayoutSource {
 public:
  virtual ~LayoutSource() = default;
  virtual Vec2 MinimumSize() const { return {}; }
  // Height may depend on the width that the object has now (wrapped text).
  virtual Vec2 PreferredSize() const = 0;
};
