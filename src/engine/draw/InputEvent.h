#pragma once
#include <string>

#include "engine/draw/Geometry.h"

struct InputEvent {
  enum class Type {
    PointerDown,
    PointerMove,
    PointerUp,
    PointerCancel,  // the system took the touch away
    Wheel,
    KeyDown,
    KeyUp,
    TextTyped,
    TextEditing,  // an input method's unfinished text; empty when done
    FocusLost,
    FocusGained,
    Paused,  // the game can't be seen any more
    Resumed,
    LowMemory,
    SoundLost,  // what the game was heard on has gone
    Resize,
    Quit,
  };

  Type type;
  int pointer = 0;  // 0 is the mouse or first finger
  Vec2 position;    // frame buffer pixels, y down; the new size for Resize
  Vec2 wheel;       // notches; positive y scrolls up
  std::string key;  // "A", "Return", "Backspace", "Left", ...; the back key is "Escape"
  bool shift = false, control = false;
  bool repeated = false;  // the key is held
  std::string text;       // UTF-8
};
