#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/FrameBuffer.h"
#include "engine/draw/InputEvent.h"
#include "engine/draw/Rasterizer.h"

// The game's window; without a display it exists only in memory.
class Window {
 public:
  Window(const std::string& title, int width = 540, int height = 960);
  ~Window();

  int Width() const;  // frame buffer pixels
  int Height() const;
  bool HasDisplay() const;

  std::vector<InputEvent> TakeEvents();
  // Shows the tiles that changed; does nothing when there are none.
  void Present(const FrameBuffer& frame, const std::vector<Rasterizer::Tile>& changed);
  // Opens the keyboard, with suggestions placed by `area`.
  void StartTextInput(const Rect& area);
  void StopTextInput();
  std::string Clipboard() const;
  void SetClipboard(const std::string& text);

 private:
  struct State;
  std::unique_ptr<State> state;
};
