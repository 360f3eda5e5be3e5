#include "engine/ui/Focus.h"

#include "engine/core/World.h"
#include "engine/ui/Screen.h"
#include "engine/ui/TextField.h"

Focus::Focus() {
  Screen& screen = World::Current().Get<Screen>();
  screen.keyboard.Add([this](const InputEvent& event) { HandleKey(event); });
  screen.pressed.Add([this](const Pointer& pointer) { EndBeside(pointer.pressed); });
}

TextField* Focus::Current() const { return current; }

void Focus::Set(TextField* field) {
  if (field == current) return;
  const Ref<TextField> before = std::exchange(current, Ref<TextField>(field));
  if (before) before->FocusChanged(false);
  // The one that lost it may have passed it on.
  if (current != field) return;
  if (field) {
    ShowKeyboard(*field);
    field->FocusChanged(true);
  } else {
    if (device.hideKeyboard) device.hideKeyboard();
    World::Current().Get<Screen>().Raise(0);
  }
}

// The field stays in sight, with as much around it as there is room for: the whole popup, if it can be.
void Focus::ShowKeyboard(const TextField& field) {
  if (!device.showKeyboard) return;
  constexpr float gap = 24;
  Rect area = field.object().rect.WorldRect();
  const float covered = device.showKeyboard(area, field.Content());
  const float room = World::Current().ScreenSize().y - covered - gap;
  for (const Object* around = &field.object(); around; around = around->Parent()) {
    const Rect whole = around->rect.WorldRect();
    if (whole.height > room) break;
    area = whole;
  }
  World::Current().Get<Screen>().Raise(covered > 0 ? std::max(0.0f, covered + gap - area.y) : 0);
}

void Focus::HandleKey(const InputEvent& event) {
  if (current) current->HandleKey(event);
}

void Focus::EndBeside(const Object* under) {
  if (current && !(under && under->IsInside(current->object()))) Set(nullptr);
}
