#pragma once
#include <string>
#include <vector>

#include "engine/draw/FrameBuffer.h"
#include "engine/draw/InputEvent.h"
#include "engine/draw/Rasterizer.h"
#include "engine/platform/InputReader.h"

struct SDL_Window;
struct SDL_Renderer;
struct SDL_Texture;

// The game's window; without a display it exists only in memory.
class Window {
 public:
  Window(const std::string& title, int width = 540, int height = 960);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  Vec2 Size() const;  // frame buffer pixels

  // What happened since the last call. With nothing there it waits up to `patience` seconds for something: a
  // still screen costs no power.
  std::vector<InputEvent> TakeEvents(double patience = 0);
  // Shows the tiles that changed; does nothing when there are none.
  void Present(const FrameBuffer& frame, const std::vector<Rasterizer::Tile>& changed);
  // Opens the keyboard, with suggestions placed by `area`.
  void StartTextInput(const Rect& area);
  void StopTextInput();
  bool HasScreenKeyboard() const;  // one that covers a part of the game
  std::string Clipboard() const;
  void SetClipboard(const std::string& text);

 private:
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;  // none without a display
  SDL_Texture* screen = nullptr;
  int screenWidth = 0, screenHeight = 0;
  bool uncovered = true;  // the system lost what was shown
  InputReader input;
};
