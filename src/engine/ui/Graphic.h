#pragma once
#include <optional>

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
  Matrix transform;    // from the object's own space, but with y DOWN from its pivot, to screen pixels
  float pixels = 1;    // screen pixels for one unit of the canvas: the size to rasterise text and pictures at
  float opacity = 1;   // of all groups around it
  bool still = false;  // a single picture: no later frame will make it sharper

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
  std::optional<Material> material;

  // Sets a value of its material by name ("_GreyScale"); false when there is none of that name.
  template <class T>
  bool SetMaterial(std::string_view name, const T& value) {
    if (!material) material.emplace();
    return material->Set(name, value);
  }

  virtual void Draw(DrawContext& context) = 0;
  // In own space (y up, from the pivot); asked only for points inside the rectangle.
  virtual bool Hit(Vec2) const { return true; }
  Rect DrawRect() const;
  // All that it may draw on (shadows, text that runs over): it is left out while this is off the screen.
  virtual Rect DrawnArea() const { return DrawRect(); }
  // The shape that it lends to a mask on the same object.
  virtual Mask MaskShape(DrawContext& context) const { return {context.transform, DrawRect()}; }

  void Bind(Binder& bind) override { bind.Value("color", color).Value("takesTouches", takesTouches); }

 protected:
  Paint MakePaint(const DrawContext& context, TexturePtr texture = {}) const {
    Paint paint = context.MakePaint(std::move(texture));
    paint.material = material ? &*material : nullptr;
    return paint;
  }
};

// Gives a size that its content asks for; the layout groups read it from any component of an object.
class LayoutSource {
 public:
  virtual ~LayoutSource() = default;
  struct Length {
    float minimum = 0, preferred = 0;
  };
  // Along one axis. Height may depend on the width that the object has now (wrapped text).
  virtual Length Wish(int axis) const = 0;
};
