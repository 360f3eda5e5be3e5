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
    if (device.showKeyboard) device.showKeyboard(field->object().rect.WorldRect(), field->Content());
    field->FocusChanged(true);
  } else if (device.hideKeyboard) {
    device.hideKeyboard();
  }
}

void Focus::HandleKey(const InputEvent& event) {
  if (current) current->HandleKey(event);
}

void Focus::EndBeside(const Object* under) {
  if (current && !(under && under->IsInside(current->object()))) Set(nullptr);
}
