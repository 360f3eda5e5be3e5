/*
 * Sets up the world, its painter and, unless headless, a window with sound, then steps the world
 * until it quits. With a window, each pass handles the input, steps by the real time passed, draws
 * and sleeps off the rest of the frame. Headless, a script decides how long fixed steps follow one
 * another, and reaches input, drawing and saving through the hands it is given. Both ways share
 * Input and Draw; the keyboard is the window's own or a pretended one that only takes up room.
 */
#include "engine/platform/Application.h"

#include <filesystem>
#include <thread>

#include "engine/core/FramePace.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/platform/AudioDevice.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Script.h"
#include "engine/platform/Window.h"
#include "engine/ui/Focus.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Sprites.h"
#include "engine/ui/Templates.h"

namespace {
constexpr double frameSeconds = 1.0 / 60;
constexpr float keyboardPart = 0.4f;  // of the screen's height, as on most phones
constexpr double longestFrame = 0.1;  // after a pause the game goes on, it doesn't leap
}  // namespace

Application::Application(ApplicationOptions chosen)
    : options(std::move(chosen)), world(std::make_unique<World>()) {
  InstallPlatform();
  painter = std::make_unique<ScreenPainter>(*world);
  Templates::InstallScenes(*world);
  if (options.headless) {
    world->clock.DriveByHand(world->clock.UtcNow(), world->clock.LocalOffset());
    painter->Resize(options.size == Vec2{} ? Vec2{1080, 1920} : options.size);
    PretendKeyboard();
  } else {
    const Vec2 size = options.size == Vec2{} ? Vec2{540, 960} : options.size;
    window = std::make_unique<Window>(options.title, static_cast<int>(size.x), static_cast<int>(size.y));
    painter->Resize(window->Size());
    world->Get<AudioDevice>().Open();
    world->Get<Sprites>().sharpensLater = true;
    JoinKeyboard();
  }
}

// The window closes at once, before the world has ended and saved.
Application::~Application() { world->Get<Focus>().device = {}; }

int Application::Run() {
  if (!options.script.empty()) {
    Script::Hands hands{.input = [this](const InputEvent& event) { Input(event); },
                        .toPixels = [this](Vec2 place) { return world->Get<Screen>().ToPixels(place); },
                        .draw = [this](bool still) -> const FrameBuffer& { return Draw(still); },
                        .save = [this](const std::string& name, const std::string& png) { Save(name, png); },
                        .resize = [this](Vec2 pixels) { painter->Resize(pixels); }};
    // The hands above hold this object's address, so the script must not outlive it. The name "-"
    // is not read as a file.
    script = std::make_unique<Script>(*world, std::move(hands), options.script,
                                      options.script == "-" ? "" : ReadFile(options.script));
    script->Start();
  }
  if (options.headless) return RunHeadless();
  RunWindow();
  return 0;
}

int Application::RunHeadless() {
  // The result compares with this count, so errors logged earlier don't fail the run. The script's
  // own error is logged before the comparison and so counts.
  const int errorsBefore = LoggedErrors();
  // Without a script no frame is stepped: there is no window to close, so the run goes straight to
  // its end.
  while (!world->HasQuit() && script && !script->Done()) {
    world->Step(frameSeconds);
    if (options.inRealTime) std::this_thread::sleep_for(std::chrono::duration<double>(frameSeconds));
  }
  world->Quit();
  if (script && !script->Error().empty()) {
    Save("failed", EncodePng(Draw(true)));
    LogError("{}", script->Error());
  }
  return LoggedErrors() == errorsBefore ? 0 : 1;
}

void Application::RunWindow() {
  const auto& pace = world->Get<FramePace>();
  double before = Clock::RealSeconds();
  while (!world->HasQuit()) {
    for (const InputEvent& event : window->TakeEvents()) Input(event);
    const double now = Clock::RealSeconds();
    // After three seconds away the world moves on by 0.1 seconds only.
    world->Step(std::min(now - before, longestFrame));
    before = now;
    Draw();
    // Counted from before the step, so the time for stepping and drawing is taken off: at 60
    // frames a second, 6 ms of work leave about 10.7 ms to sleep. When the work takes longer, the
    // next frame follows at once.
    const double left = 1.0 / pace.framesPerSecond - (Clock::RealSeconds() - now);
    if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
  }
}

void Application::JoinKeyboard() {
  Focus::Device& device = world->Get<Focus>().device;
  // Returns how much of the screen's height the keyboard takes, in the units of ScreenSize, and 0
  // where no keyboard appears on the screen.
  device.showKeyboard = [this](const Rect& area, TextContent) {
    const Screen& screen = world->Get<Screen>();
    const Vec2 corner = screen.ToPixels({area.x, area.Bottom()});
    const float pixels = screen.PixelsPerUnit();
    // Where a keyboard covers the game, the screen makes room itself; given the place, the system would, too.
    const bool covers = window->HasScreenKeyboard();
    window->StartTextInput(covers ? Rect{}
                                  : Rect{corner.x, corner.y, area.width * pixels, area.height * pixels});
    return covers ? keyboardPart * world->ScreenSize().y : 0;
  };
  device.hideKeyboard = [this] { window->StopTextInput(); };
  device.clipboard = [this] { return window->Clipboard(); };
  device.setClipboard = [this](const std::string& text) { window->SetClipboard(text); };
}

// Without a display the game is played as on a phone: what the keyboard would cover can't be seen.
void Application::PretendKeyboard() {
  Focus::Device& device = world->Get<Focus>().device;
  // Answers as a covering keyboard would, so the game has to make the same room; the flag has Draw
  // paint a block in that place.
  device.showKeyboard = [this](const Rect&, TextContent) {
    keyboardShown = true;
    return keyboardPart * world->ScreenSize().y;
  };
  device.hideKeyboard = [this] { keyboardShown = false; };
}

void Application::Input(const InputEvent& event) {
  using Type = InputEvent::Type;
  // Only the painter learns of a new size; the other events go on to the screen, even those that
  // also change the sound.
  if (event.type == Type::Resize) return painter->Resize(event.position);
  // The arrow reaches the Audio behind the device, while the dot calls the device itself: its
  // Reopen also raises the changed event, which a call through the arrow would miss.
  auto& sound = world->Get<AudioDevice>();
  if (event.type == Type::Paused || event.type == Type::Resumed) sound->PauseAll(event.type == Type::Paused);
  // Nothing tells that a lost headset is back, so the game tries again whenever the player returns.
  if (event.type == Type::SoundLost || (event.type == Type::FocusGained && sound->Silent())) sound.Reopen();
  world->Get<Screen>().Handle(event);
}

const FrameBuffer& Application::Draw(bool still) {
  // The order counts: the pretended keyboard is added after the game has been recorded, so that it
  // lies on top, and before Paint turns the list into pixels.
  DisplayList& list = painter->Record(still);
  if (keyboardShown) {
    const Vec2 size = world->Get<Screen>().Pixels();
    // On a picture of 1080 x 1920 the block begins at 1152 and is 768 high.
    const Rect place{0, size.y * (1 - keyboardPart), size.x, size.y * keyboardPart};
    list.AddShape({}, {.rect = place, .fill = Fill::Plain(Color::Hex("#20242E"))});
  }
  painter->Paint();
  if (window) window->Present(painter->Seen(), painter->Changed());
  return painter->Seen();
}

void Application::Save(const std::string& name, const std::string& png) const {
  std::filesystem::create_directories(options.shots);
  WriteFile(options.shots + "/" + name + ".png", png);
}
