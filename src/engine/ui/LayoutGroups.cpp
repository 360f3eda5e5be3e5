#include "engine/ui/LayoutGroups.h"

#include "engine/ui/SizeFitters.h"

namespace {
float Of(Vec2 value, int axis) { return axis == 0 ? value.x : value.y; }

struct ChildLength : LayoutSource::Length {
  float grow = 0;
  bool own = false;  // the element names its length itself
};

// What a child asks for along an axis. One that asks for nothing keeps its length, unless the group fills it.
ChildLength Ask(const Object& child, int axis, bool filled = false) {
  ChildLength length;
  bool known = false;
  const LayoutElement* element = nullptr;
  for (auto& component : child.Components()) {
    if (!component->Enabled()) continue;
    if (auto* source = dynamic_cast<const LayoutSource*>(component.get())) {
      const LayoutSource::Length wish = source->Wish(axis);
      length.minimum = std::max(length.minimum, wish.minimum);
      length.preferred = std::max(length.preferred, wish.preferred);
      known = true;
    } else if (auto* found = dynamic_cast<const LayoutElement*>(component.get())) {
      element = found;
    }
  }
  if (element) {
    if (Of(element->minimum, axis) >= 0) length.minimum = Of(element->minimum, axis);
    length.own = Of(element->preferred, axis) >= 0;
    if (length.own) length.preferred = Of(element->preferred, axis);
    length.grow = Of(element->grow, axis);
    known |= length.own || length.minimum > 0 || length.grow > 0;
  }
  const bool stretched = Of(child.rect.AnchorMin(), axis) != Of(child.rect.AnchorMax(), axis);
  if (!known && !stretched && !filled) length.preferred = Of(child.rect.Size(), axis);
  length.preferred = std::max(length.preferred, length.minimum);
  return length;
}

float CurrentLength(const Object& child, int axis) {
  const auto* fitter = child.Get<ContentSizeFitter>();
  return fitter && fitter->Fits(axis) ? Ask(child, axis).preferred : Of(child.rect.Size(), axis);
}

// What a child gets: what it asks for, or the length it has where the group leaves it alone.
ChildLength LengthOf(const Object& child, int axis, bool controlSize, bool filled = false) {
  if (controlSize) return Ask(child, axis, filled);
  const float length = CurrentLength(child, axis);
  ChildLength kept;
  kept.minimum = kept.preferred = length;
  return kept;
}
}  // namespace

void LayoutElement::Bind(Binder& bind) {
  bind.Value("minSize", minimum).Value("preferredSize", preferred).Value("ignoreLayout", ignoreLayout);
  bind.Value("preferredWidth", preferred.x).Value("preferredHeight", preferred.y).Value("grow", grow);
}

void Padding::Bind(Binder& bind, Padding& padding) {
  std::vector<float> sides;
  bind.Value("padding", sides);
  if (sides.size() == 1) padding = {sides[0], sides[0], sides[0], sides[0]};
  if (sides.size() == 2) padding = {sides[0], sides[1], sides[0], sides[1]};
  if (sides.size() == 4) padding = {sides[0], sides[1], sides[2], sides[3]};
  if (sides.size() == 3 || sides.size() > 4) throw std::runtime_error("padding takes 1, 2 or 4 numbers");
}

// --- What all groups share ---

void LayoutGroup::Bind(Binder& bind) {
  Padding::Bind(bind, padding);
  bind.Choice(
      "align", align,
      {"topLeft", "top", "topRight", "left", "center", "right", "bottomLeft", "bottom", "bottomRight"});
}

std::vector<Object*> LayoutGroup::Children() const {
  std::vector<Object*> children;
  for (auto& child : object().Children()) {
    if (!child->ActiveSelf() || child->Destroyed()) continue;
    const auto* element = child->Get<LayoutElement>();
    if (!element || !element->ignoreLayout) children.push_back(child.get());
  }
  return children;
}

void LayoutGroup::Put(Object& child, int axis, float start, float length) {
  RectTransform& rect = child.rect;
  const Vec2 pivot = rect.Pivot();
  Vec2 min = rect.AnchorMin(), max = rect.AnchorMax(), place = rect.AnchoredPosition(),
       newSize = rect.SizeDelta();
  if (axis == 0) {
    min.x = max.x = 0;
    place.x = start + length * pivot.x;
    newSize.x = length;
  } else {
    min.y = max.y = 1;
    place.y = -start - length * (1 - pivot.y);
    newSize.y = length;
  }
  rect.SetAnchors(min, max);
  rect.SetSizeDelta(newSize);
  rect.SetAnchoredPosition(place);
}

float LayoutGroup::Space(int axis) const { return Of(object().rect.Size(), axis) - padding.Sum(axis); }

float LayoutGroup::AlignPart(int axis) const {
  const int place = static_cast<int>(align);
  return static_cast<float>(axis == 0 ? place % 3 : place / 3) / 2;
}

// --- Rows and columns ---

void LineLayout::Bind(Binder& bind) {
  LayoutGroup::Bind(bind);
  bind.Value("spacing", spacing).Value("reversed", reversed).Value("controlSize", controlSize);
  bind.Value("expand", expand);
}

LayoutGroup::Length LineLayout::Wish(int axis) const {
  Length sum;
  const auto children = Children();
  for (const Object* child : children) {
    const Length one = LengthOf(*child, axis, controlSize, axis != along);
    if (axis == along) {
      sum.minimum += one.minimum;
      sum.preferred += one.preferred;
    } else {
      sum.minimum = std::max(sum.minimum, one.minimum);
      sum.preferred = std::max(sum.preferred, one.preferred);
    }
  }
  const float gaps =
      axis == along && !children.empty() ? spacing * static_cast<float>(children.size() - 1) : 0;
  sum.minimum += gaps + padding.Sum(axis);
  sum.preferred += gaps + padding.Sum(axis);
  return sum;
}

void LineLayout::Arrange(int axis) { axis == along ? ArrangeAlong() : ArrangeAcross(); }

void LineLayout::ArrangeAlong() {
  auto children = Children();
  if (children.empty()) return;
  if (reversed) std::reverse(children.begin(), children.end());
  std::vector<ChildLength> lengths;
  ChildLength sum;
  for (const Object* child : children) {
    ChildLength one = LengthOf(*child, along, controlSize);
    if (expand) one.grow = std::max(one.grow, 1.0f);
    sum.minimum += one.minimum;
    sum.preferred += one.preferred;
    sum.grow += one.grow;
    lengths.push_back(one);
  }
  const float space = Space(along) - spacing * static_cast<float>(children.size() - 1);
  const float spare = std::max(0.0f, space - sum.preferred);
  // Too little room: all shrink towards their minimum alike.
  const float give = sum.preferred - sum.minimum;
  const float shrink = controlSize && give > 0 ? std::clamp((sum.preferred - space) / give, 0.0f, 1.0f) : 0;
  float start = FirstPadding(along);
  if (sum.grow == 0)
    start += (space - std::min(sum.preferred, std::max(space, sum.minimum))) * AlignPart(along);
  for (size_t i = 0; i < children.size(); ++i) {
    const ChildLength& one = lengths[i];
    const float extra = sum.grow > 0 ? spare * one.grow / sum.grow : 0;
    const float length = one.preferred - (one.preferred - one.minimum) * shrink;
    if (controlSize) {
      Put(*children[i], along, start, length + extra);
    } else {
      Put(*children[i], along, start + extra * AlignPart(along), length);
    }
    start += length + extra + spacing;
  }
}

void LineLayout::ArrangeAcross() {
  const int across = 1 - along;
  const float space = Space(across);
  for (Object* child : Children()) {
    const ChildLength wish = Ask(*child, across);
    const bool fills = controlSize && (!wish.own || wish.grow > 0);
    const float length = fills         ? std::max(space, wish.minimum)
                         : controlSize ? wish.preferred
                                       : CurrentLength(*child, across);
    Put(*child, across, FirstPadding(across) + (space - length) * AlignPart(across), length);
  }
}

// --- Grids ---

void GridLayout::Bind(Binder& bind) {
  LayoutGroup::Bind(bind);
  bind.Value("cellSize", cellSize)
      .Value("spacing", spacing)
      .Value("columns", columns)
      .Value("reversed", reversed)
      .Value("expand", expand);
}

int GridLayout::Columns() const {
  if (columns > 0) return columns;
  return std::max(1, static_cast<int>((Space(0) + spacing.x + 0.01f) / (cellSize.x + spacing.x)));
}

Vec2 GridLayout::Cell() const {
  if (!expand) return cellSize;
  const float width = (Space(0) + spacing.x) / static_cast<float>(Columns()) - spacing.x;
  return {width, cellSize.y * width / cellSize.x};
}

LayoutGroup::Length GridLayout::Wish(int axis) const {
  const int count = static_cast<int>(Children().size());
  const int across = std::min(Columns(), std::max(count, 1));
  const int lines = axis == 0 ? across : (count + across - 1) / across;
  const float length =
      static_cast<float>(lines) * (Of(axis == 0 ? cellSize : Cell(), axis) + Of(spacing, axis)) -
      Of(spacing, axis) + padding.Sum(axis);
  return {.minimum = axis == 0 && columns == 0 ? cellSize.x + padding.Sum(0) : length, .preferred = length};
}

void GridLayout::Arrange(int axis) {
  auto children = Children();
  if (reversed) std::reverse(children.begin(), children.end());
  const int across = Columns(), count = static_cast<int>(children.size());
  const float cell = Of(Cell(), axis);
  const float free = expand && axis == 0 ? 0 : Of(object().rect.Size(), axis) - Wish(axis).preferred;
  const float start = FirstPadding(axis) + free * AlignPart(axis);
  for (int i = 0; i < count; ++i) {
    const int place = axis == 0 ? i % across : i / across;
    Put(*children[i], axis, start + static_cast<float>(place) * (cell + Of(spacing, axis)), cell);
  }
}
