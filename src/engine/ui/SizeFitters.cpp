/*
 * Sizes objects during layout, one axis at a time: by the wishes of their own components, by a
 * proportion, or by the screen's safe insets. Where the size depends on something that changes
 * outside layout, such as the ratio or the insets, the object is marked so that it is arranged
 * again.
 */
#include "engine/ui/SizeFitters.h"

#include "engine/ui/Screen.h"

// --- Content ---

void ContentSizeFitter::Bind(Binder& bind) { bind.Choice("fit", fit, {"none", "width", "height", "both"}); }

void ContentSizeFitter::Arrange(int axis) {
  if (!Fits(axis)) return;
  float length = 0;
  for (auto& component : object().Components()) {
    auto* source = component->Enabled() ? dynamic_cast<const LayoutSource*>(component.get()) : nullptr;
    if (!source) continue;
    const LayoutSource::Length wish = source->Wish(axis);
    // The largest wish wins, and a minimum above the preferred length counts too. Without any wish
    // the length is 0.
    length = std::max({length, wish.preferred, wish.minimum});
  }
  axis == 0 ? object().rect.SetWidth(length) : object().rect.SetHeight(length);
}

// --- Proportions ---

void AspectRatioFitter::SetRatio(float value) {
  ratio = value;
  object().MarkLayout();
}

void AspectRatioFitter::Bind(Binder& bind) {
  bind.Value("aspect", ratio);
  bind.Choice("aspectMode", mode, {"heightFollows", "widthFollows", "inside", "around"});
  // Zero would be divided by in Wish and Arrange.
  if (ratio <= 0) throw std::runtime_error("aspect is more than 0");
}

LayoutSource::Length AspectRatioFitter::Wish(int axis) const {
  const Vec2 size = object().rect.Size();
  if (mode == Mode::HeightFollows && axis == 1) return {.preferred = size.x / ratio};
  if (mode == Mode::WidthFollows && axis == 0) return {.preferred = size.y * ratio};
  return {};
}

void AspectRatioFitter::Arrange(int axis) {
  RectTransform& rect = object().rect;
  if (mode == Mode::HeightFollows) {
    if (axis == 1) rect.SetHeight(rect.Width() / ratio);
  } else if (mode == Mode::WidthFollows) {
    rect.SetWidth(rect.Height() * ratio);
  } else if (object().Parent()) {
    const Vec2 room = object().Parent()->rect.Size();
    // With a ratio of 2 in a room of 300 by 100, Inside goes by the height and gives 200 by 100;
    // Around goes by the width and gives 300 by 150.
    const bool byHeight = (room.y * ratio < room.x) == (mode == Mode::Inside);
    rect.SetSize(byHeight ? Vec2{room.y * ratio, room.y} : Vec2{room.x, room.x / ratio});
  }
}

// --- Safe area ---

void SafeArea::Awake() {
  world().Get<Screen>().safeInsetsChanged.Add(this, [this] { object().MarkLayout(); });
}

void SafeArea::Arrange(int) {
  const auto& insets = world().Get<Screen>().SafeInsets();
  object().rect.SetAnchors({0, 0}, {1, 1});
  // Measured from the parent's corners, so right and top are negative to go inward.
  object().rect.SetOffsets({insets.left, insets.bottom}, {-insets.right, -insets.top});
}
