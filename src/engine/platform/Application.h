#pragma once
#include <memory>
#include <string>

#include "engine/core/World.h"
#include "engine/draw/InputEvent.h"
#include "engine/ui/ScreenPainter.h"

class Script;
class Window;

struct ApplicationOptions {
  std::string title;
  Vec2 size{0, 0};  // pixels; 0 fits the display, or is 1080 x 1920 without one
  bool headless = false;
  std::string script;  // file that plays the game; without one it runs until the window is closed
  std::string shots = "shots";
  bool inRealTime = false;  // headless, but talking to others that live by the clock
};

// Owns the window, the sound and the frame loop. Headless, the clock jumps: frames follow one another as fast
// as they can be worked out, and only those that a picture is taken of are drawn.
class Application {
 public:
  explicit Application(ApplicationOptions options);
  ~Application();

  World& GameWorld() { return *world; }
  // 0 when the game ended well; 1 when the script could not go on or an error was logged in a headless run.
  int Run();

 private:
  void RunWindow();
  int RunHeadless();
  void JoinKeyboard();
  void PretendKeyboard();
  void Input(const struct InputEvent& event);
  const FrameBuffer& Draw(bool still = false);
  void Save(const std::string& name, const std::string& png) const;

  ApplicationOptions options;
  std::unique_ptr<World> world;
  std::unique_ptr<Window> window;
  std::unique_ptr<Script> script;
  std::unique_ptr<ScreenPainter> painter;
  bool keyboardShown = false;  // the pretended one
};
