#include "engine/platform/Window.h"

#include <SDL.h>

namespace {

void StartVideo() {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a touch is reported once
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  // Some builds of SDL draw into the void, unasked, where there is no display.
  const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  if (started &&
      (SDL_GetHint(SDL_HINT_VIDEODRIVER) || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen"))
    return;
  if (started) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  throw std::runtime_error(
      "There is no display for the game. Without one a script plays it: see ./play --help.");
}

}  // namespace

Window::Window(const std::string& title, int width, int height) {
  StartVideo();
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                            SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window) {
    std::string why = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("no window: " + why);
  }
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "dummy") return;
  renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
  if (!renderer) renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
}

Window::~Window() {
  if (screen) SDL_DestroyTexture(screen);
  if (renderer) SDL_DestroyRenderer(renderer);
  SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vec2 Window::Size() const {
  int width = 0, height = 0;
  if (!renderer || SDL_GetRendererOutputSize(renderer, &width, &height) != 0) {
    SDL_GetWindowSize(window, &width, &height);
  }
  return {static_cast<float>(width), static_cast<float>(height)};
}

std::vector<InputEvent> Window::TakeEvents(double patience) {
  std::vector<InputEvent> events;
  SDL_Event event;
  if (patience > 0 && SDL_WaitEventTimeout(nullptr, static_cast<int>(patience * 1000)) == 0) return events;
  while (SDL_PollEvent(&event)) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    Vec2 size = Size();
    Vec2 scale{size.x / static_cast<float>(std::max(1, width)),
               size.y / static_cast<float>(std::max(1, height))};
    if (event.type == SDL_RENDER_TARGETS_RESET || event.type == SDL_RENDER_DEVICE_RESET ||
        (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_EXPOSED)) {
      uncovered = true;
    }
    input.Read(event, size, scale, events);
  }
  return events;
}

void Window::Present(const FrameBuffer& frame, const std::vector<Rasterizer::Tile>& changed) {
  if (!renderer || frame.pixels.empty() || (changed.empty() && !uncovered)) return;
  if (!screen || uncovered || screenWidth != frame.width || screenHeight != frame.height) {
    if (screen) SDL_DestroyTexture(screen);
    screen = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING, frame.width,
                               frame.height);
    if (!screen) return;
    SDL_SetTextureBlendMode(screen, SDL_BLENDMODE_NONE);
    screenWidth = frame.width;
    screenHeight = frame.height;
    SDL_UpdateTexture(screen, nullptr, frame.pixels.data(), frame.width * 4);
    uncovered = false;
  } else {
    for (const Rasterizer::Tile& tile : changed) {
      SDL_Rect part{tile.x, tile.y, tile.width, tile.height};
      const uint32_t* first = &frame.pixels[static_cast<size_t>(tile.y) * frame.width + tile.x];
      SDL_UpdateTexture(screen, &part, first, frame.width * 4);
    }
  }
  SDL_RenderCopy(renderer, screen, nullptr, nullptr);
  SDL_RenderPresent(renderer);
}

void Window::StartTextInput(const Rect& area) {
  SDL_Rect place{static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
                 static_cast<int>(area.height)};
  SDL_SetTextInputRect(&place);
  SDL_StartTextInput();
}

void Window::StopTextInput() { SDL_StopTextInput(); }

bool Window::HasScreenKeyboard() const { return SDL_HasScreenKeyboardSupport() == SDL_TRUE; }

std::string Window::Clipboard() const {
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}

void Window::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
