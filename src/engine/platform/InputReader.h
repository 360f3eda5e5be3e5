#pragma once
#include <cstdint>
#include <vector>

#include "engine/draw/InputEvent.h"

union SDL_Event;

// Turns the system's events into the game's, and remembers which fingers are down.
class InputReader {
 public:
  // `size` is the frame buffer's, `scale` its pixels for each of the window's units.
  void Read(const SDL_Event& event, Vec2 size, Vec2 scale, std::vector<InputEvent>& events);

 private:
  void ReadFinger(const SDL_Event& event, Vec2 size, std::vector<InputEvent>& events);
  void CancelPointers(std::vector<InputEvent>& events);
  void Pause(bool now, std::vector<InputEvent>& events);

  static constexpr int64_t Free = -1, Mouse = -2;
  std::vector<int64_t> pointers;  // who is down as pointer 0, 1, ...
  bool paused = false;
};
