#include "engine/ui/Canvas.h"

#include "engine/core/Object.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Theme.h"

Canvas::Canvas() { marks |= SurroundsMark; }

void Canvas::SetSorting(int newOrder, const std::string& layerName) {
  sorts = true;
  order = newOrder;
  layer = Theme::Get().Layer(layerName);
}

void Canvas::Bind(Binder& bind) {
  int newOrder = INT_MIN;
  std::string layerName;
  bind.Value("sortingOrder", newOrder).Value("sortingLayer", layerName);
  if (newOrder != INT_MIN || !layerName.empty()) SetSorting(newOrder == INT_MIN ? 0 : newOrder, layerName);
}

CanvasGroup::CanvasGroup() { marks |= SurroundsMark; }

bool CanvasGroup::InputAllowed(const Object& object) {
  for (const Object* around = &object; around; around = around->Parent()) {
    const auto* group = around->Get<CanvasGroup>();
    if (group && group->Enabled() && !group->takesInput) return false;
  }
  return true;
}

float CanvasGroup::OpacityOf(const Object& object) {
  float opacity = 1;
  for (const Object* around = &object; around; around = around->Parent()) {
    const auto* group = around->Get<CanvasGroup>();
    if (group && group->Enabled()) opacity *= group->opacity;
  }
  return opacity;
}

void CanvasGroup::Bind(Binder& bind) {
  bind.Value("opacity", opacity).Value("takesInput", takesInput).Value("blocksTouches", blocksTouches);
}

MaskArea::MaskArea() { marks |= SurroundsMark; }

Rect MaskArea::Area() const {
  const Rect own = object().rect.LocalRect();
  if (!rectangle) return own;
  return {own.x - overhang.x, own.y - overhang.y, own.width + 2 * overhang.x, own.height + 2 * overhang.y};
}

void MaskArea::Bind(Binder& bind) {
  bind.Value("clip", rectangle).Value("showMask", showGraphic).Value("invertMask", inverted);
}
