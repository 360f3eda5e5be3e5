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
    const Vec2 wish = source->PreferredSize(), least = source->MinimumSize();
    length = std::max({length, axis == 0 ? wish.x : wish.y, axis == 0 ? least.x : least.y});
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
  if (ratio <= 0) throw std::runtime_error("aspect is more than 0");
}

Vec2 AspectRatioFitter::PreferredSize() const {
  const Vec2 size = object().rect.Size();
  if (mode == Mode::HeightFollows) return {0, size.x / ratio};
  if (mode == Mode::WidthFollows) return {size.y * ratio, 0};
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
  object().rect.SetOffsets({insets.left, insets.bottom}, {-insets.right, -insets.top});
}
