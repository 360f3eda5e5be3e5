/*
 * Translates SDL's events into the game's and appends them to the caller's list. The slots in
 * pointers give each finger a steady small number from press to release, with the mouse taking
 * part only as pointer 0. Pausing or losing the focus first cancels whatever is down, so that no
 * press is left without an end.
 */
#include "engine/platform/InputReader.h"

#include <SDL.h>

namespace {

InputEvent Key(const SDL_KeyboardEvent& event) {
  // The back key of a phone arrives as Escape, so the game needs to know only one of them.
  bool back = event.keysym.sym == SDLK_AC_BACK;
  // Control also covers the GUI modifier, which is Command on a Mac.
  return {.type = event.type == SDL_KEYDOWN ? InputEvent::Type::KeyDown : InputEvent::Type::KeyUp,
          .key = back ? "Escape" : SDL_GetKeyName(event.keysym.sym),
          .shift = (event.keysym.mod & KMOD_SHIFT) != 0,
          .control = (event.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0,
          .repeated = event.repeat != 0};
}

}  // namespace

void InputReader::Read(const SDL_Event& event, Vec2 size, Vec2 scale, std::vector<InputEvent>& events) {
  using Type = InputEvent::Type;
  // SDL gives the mouse in window units: with a scale of 2, the place 100, 50 becomes 200, 100 in
  // the frame buffer.
  auto mouse = [&](Type type, int x, int y) {
    events.push_back({.type = type, .position = Vec2{static_cast<float>(x), static_cast<float>(y)} * scale});
  };
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button != SDL_BUTTON_LEFT) break;
      if (pointers.empty()) pointers.push_back(Free);
      // While a finger holds slot 0 a mouse press is dropped, and so is its release, which looks
      // for Mouse in that slot.
      if (pointers[0] != Free) break;
      pointers[0] = Mouse;
      mouse(Type::PointerDown, event.button.x, event.button.y);
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT || pointers.empty() || pointers[0] != Mouse) break;
      pointers[0] = Free;
      mouse(Type::PointerUp, event.button.x, event.button.y);
      break;
    case SDL_MOUSEMOTION:
      // Sent with no button down as well, so the game can follow a hovering mouse.
      mouse(Type::PointerMove, event.motion.x, event.motion.y);
      break;
    case SDL_MOUSEWHEEL:
      mouse(Type::Wheel, event.wheel.mouseX, event.wheel.mouseY);
      // The call above has just appended the event, so the last one is the wheel's.
      events.back().wheel = {event.wheel.preciseX, event.wheel.preciseY};
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      ReadFinger(event, size, events);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      events.push_back(Key(event.key));
      break;
    case SDL_TEXTINPUT:
      events.push_back({.type = Type::TextTyped, .text = event.text.text});
      break;
    case SDL_TEXTEDITING:
      events.push_back({.type = Type::TextEditing, .text = event.edit.text});
      break;
    case SDL_TEXTEDITING_EXT:
      // The long form of the text may be null, and SDL leaves it to the receiver to free.
      events.push_back({.type = Type::TextEditing, .text = event.editExt.text ? event.editExt.text : ""});
      SDL_free(event.editExt.text);
      break;
    case SDL_APP_DIDENTERBACKGROUND:
      Pause(true, events);
      break;
    case SDL_APP_WILLENTERFOREGROUND:
      Pause(false, events);
      break;
    case SDL_APP_LOWMEMORY:
      events.push_back({.type = Type::LowMemory});
      break;
    case SDL_AUDIODEVICEREMOVED:
      // Microphones are reported here too, but losing one doesn't silence the game.
      if (!event.adevice.iscapture) events.push_back({.type = Type::SoundLost});
      break;
    case SDL_QUIT:
      events.push_back({.type = Type::Quit});
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        CancelPointers(events);
        events.push_back({.type = Type::FocusLost});
      } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
        events.push_back({.type = Type::FocusGained});
      } else if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) {
        Pause(true, events);
      } else if (event.window.event == SDL_WINDOWEVENT_RESTORED) {
        Pause(false, events);
      } else if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
        // Passes on the frame buffer's size, as the event itself carries window units.
        events.push_back({.type = Type::Resize, .position = size});
      }
      break;
    default:
      break;
  }
}

void InputReader::ReadFinger(const SDL_Event& event, Vec2 size, std::vector<InputEvent>& events) {
  using Type = InputEvent::Type;
  // Without the sign bit a finger's id can't equal Free or Mouse, which are negative.
  int64_t finger = event.tfinger.fingerId & INT64_MAX;
  auto held = std::find(pointers.begin(), pointers.end(), finger);
  // A new finger takes the first free slot, or a further one at the end. When fingers 0 and 1 are
  // down and 0 lifts, the next to come is 0 again while 1 keeps its number.
  if (event.type == SDL_FINGERDOWN && held == pointers.end()) {
    held = std::find(pointers.begin(), pointers.end(), Free);
    if (held == pointers.end()) held = pointers.insert(held, Free);
    *held = finger;
  }
  // A finger that was cancelled may still move and lift; it has no slot any more, so this is
  // dropped.
  if (held == pointers.end()) return;
  Type type = event.type == SDL_FINGERDOWN ? Type::PointerDown
              : event.type == SDL_FINGERUP ? Type::PointerUp
                                           : Type::PointerMove;
  // SDL gives fingers as parts of the window from 0 to 1: 0.5, 0.25 on 1080 x 1920 is 540, 480.
  events.push_back({.type = type,
                    .pointer = static_cast<int>(held - pointers.begin()),
                    .position = Vec2{event.tfinger.x, event.tfinger.y} * size});
  if (type == Type::PointerUp) *held = Free;
}

// A phone and a desktop tell it in different ways, some of them more than once.
void InputReader::Pause(bool now, std::vector<InputEvent>& events) {
  if (std::exchange(paused, now) == now) return;
  // The cancels go out ahead of Paused, so presses have ended by the time the game hears of the
  // pause.
  if (now) CancelPointers(events);
  events.push_back({.type = now ? InputEvent::Type::Paused : InputEvent::Type::Resumed});
}

void InputReader::CancelPointers(std::vector<InputEvent>& events) {
  for (size_t i = 0; i < pointers.size(); i++) {
    if (pointers[i] == Free) continue;
    events.push_back({.type = InputEvent::Type::PointerCancel, .pointer = static_cast<int>(i)});
    // Freed but not erased, since a slot's index is the pointer's number.
    pointers[i] = Free;
  }
}
