#include "engine/ui/Screen.h"

#include "engine/ui/Focus.h"
#include "engine/ui/Layout.h"
#include "engine/ui/SceneChange.h"

Screen::Screen() : world(World::Current()), pixels(world.ScreenSize()) {
  world.frameSystems.Add([this] {
    Glide();
    Layout::RebuildNow(world.Root());
  });
}

void Screen::Glide() {
  if (pointers.Touched()) return;
  const auto glide = [this](float& now, float end) {
    if (now == end) return false;
    now += (end - now) * (1 - std::exp(-16 * static_cast<float>(world.clock.delta)));
    if (std::abs(end - now) < 0.5f) now = end;
    return true;
  };
  glide(raised, wanted);
  if (glide(strip, wantedStrip)) safeInsetsChanged();
}

void Screen::SetPixels(Vec2 size) {
  if (size == pixels || size.x <= 0 || size.y <= 0) return;
  const Insets inPixels{insets.left * PixelsPerUnit(), insets.top * PixelsPerUnit(),
                        insets.right * PixelsPerUnit(), insets.bottom * PixelsPerUnit()};
  pixels = size;
  const bool wide = size.x * design.y > size.y * design.x;
  world.SetScreenSize(wide ? Vec2{size.x * design.y / size.y, design.y}
                           : Vec2{design.x, size.y * design.x / size.x});
  SetSafeInsets(inPixels);
}

void Screen::SetSafeInsets(const Insets& inPixels) {
  const float units = 1 / PixelsPerUnit();
  const Insets changed{inPixels.left * units, inPixels.top * units, inPixels.right * units,
                       inPixels.bottom * units};
  if (changed == insets) return;
  insets = changed;
  safeInsetsChanged();
}

Vec2 Screen::ToUnits(Vec2 pixel) const {
  return Vec2{pixel.x, pixels.y - pixel.y} / PixelsPerUnit() - Vec2{0, raised};
}

Vec2 Screen::ToPixels(Vec2 units) const {
  return {units.x * PixelsPerUnit(), pixels.y - (units.y + raised) * PixelsPerUnit()};
}

Matrix Screen::ToScreen() const {
  const float scale = PixelsPerUnit();
  return {{scale, 0, 0, 0, -scale, pixels.y - raised * scale, 0, 0, 1}};
}

void Screen::Record(DisplayList& list, bool still) {
  Layout::RebuildNow(world.Root());
  order.Read(world.Root(), ToScreen(), PixelsPerUnit(), {0, 0, pixels.x, pixels.y});
  constexpr double secondsAtOnce = 0.005;
  auto& change = world.Get<SceneChange>();
  if (!change.Covers()) return order.Record(list, still);
  if (!order.RecordSome(list, still, secondsAtOnce)) change.StillWaiting();
}

Object* Screen::ObjectAt(Vec2 units) {
  // Read anew: since the last frame was drawn, things may have moved or gone.
  Layout::RebuildNow(world.Root());
  order.Read(world.Root(), ToScreen(), PixelsPerUnit(), {0, 0, pixels.x, pixels.y});
  return order.ObjectAt(ToPixels(units));
}

void Screen::Handle(const InputEvent& event) {
  using Type = InputEvent::Type;
  switch (event.type) {
    case Type::PointerDown:
      if (world.Get<SceneChange>().Covers()) return;
      return pointers.Down(event.pointer, ToUnits(event.position));
    case Type::PointerMove:
      return pointers.Move(event.pointer, ToUnits(event.position));
    case Type::PointerUp:
      return pointers.Up(event.pointer, ToUnits(event.position));
    case Type::PointerCancel:
      return pointers.Cancel(event.pointer);
    case Type::Wheel:
      return pointers.Wheel(event.pointer, ToUnits(event.position), event.wheel);
    case Type::KeyDown:
      // While somebody types, it only puts the keyboard away.
      if (event.key == "Escape" && !event.repeated && !world.Get<Focus>().Current()) world.backPressed();
      return keyboard(event);
    case Type::KeyUp:
    case Type::TextTyped:
    case Type::TextEditing:
      return keyboard(event);
    case Type::FocusLost:
    case Type::FocusGained:
      return world.focusChanged(event.type == Type::FocusGained);
    case Type::Paused:
    case Type::Resumed:
      return world.paused(event.type == Type::Paused);
    case Type::LowMemory:
      return world.lowMemory();
    case Type::SoundLost:
      return;  // the application opens another device
    case Type::Resize:
      return SetPixels(event.position);
    case Type::Quit:
      return world.QuitAfterFrame();
  }
}
