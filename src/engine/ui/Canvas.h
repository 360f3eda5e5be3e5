#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/ui/FadingEdges.h"

// Lifts all below it out of the drawing order of its scene. Disabled, it hides what it holds from eye and
// finger while the objects stay active.
class Canvas : public Component {
 public:
  Canvas();
  void SetSorting(int order, const std::string& layerName = "");
  void FollowTree() { sorts = false; }  // drawn in its place in the tree

  bool sorts = false;  // else it only serves to hide
  int order = 0;       // higher ones lie on top
  int layer = 0;       // of the theme's layers; outweighs the order

  void Bind(Binder& bind) override;
};

// Opacity and touch for everything below it.
class CanvasGroup : public Component {
 public:
  CanvasGroup();
  float opacity = 1;
  bool takesInput = true;     // false: nothing in it can be pressed, but it still covers what lies below
  bool blocksTouches = true;  // false: the pointer sees through all of it

  // By all groups around it.
  static bool InputAllowed(const Object& object);
  static float OpacityOf(const Object& object);

  void Bind(Binder& bind) override;
};

// Shows what is below it in the tree only inside its own rectangle, or inside the shape of the graphic on the
// same object. Disabled, it shows all. Layouts call it Mask.
class MaskArea : public Component {
 public:
  MaskArea();
  bool rectangle = false;   // the plain rectangle, whatever the graphic: fastest
  bool showGraphic = true;  // the graphic that gives the shape is seen itself
  bool inverted = false;
  FadeLengths fade;  // of an upright rectangle; units
  Vec2
      overhang;  // by which a plain rectangle shows more on both sides, such as the shadows of a row of cards

  Rect Area() const;  // in own space, y up

  void Bind(Binder& bind) override;
};
