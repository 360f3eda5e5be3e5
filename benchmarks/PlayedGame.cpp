#include "benchmarks/PlayedGame.h"

#include <time.h>

#include "battle/engine/records/GameStaticData.h"
#include "engine/draw/Workers.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Script.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Sprites.h"
#include "engine/ui/Templates.h"
#include "launch/DirectStart.h"
#include "services/Services.h"

namespace {
constexpr double frameSeconds = 1.0 / 60;
}

PlayedGame::PlayedGame()
    : data(std::filesystem::temp_directory_path() / fmt::format("played-game-{}", getpid())) {
  GameStaticData::ClearData();  // no match is left of the benchmark before
  InstallPlatform();
  Workers::Shared().resting = true;
  world.clock.DriveByHand(world.clock.UtcNow(), world.clock.LocalOffset());
  painter.Resize({1080, 1920});
  world.Get<Sprites>().sharpensLater = true;  // as in a window
  Services::Open(world, {.data = data, .host = &host});
  Templates::InstallScenes(world);
}

PlayedGame::~PlayedGame() {
  std::error_code stillWritten;
  std::filesystem::remove_all(data, stillWritten);
}

void PlayedGame::Load(const std::string& scene) {
  scene == "AppLaunchScene" ? world.scenes.Load(scene) : DirectStart::OpenScene(scene);
}

void PlayedGame::Play(const std::string& text, const std::function<void()>& frameOf) {
  Screen& screen = world.Get<Screen>();
  Script script(world,
                {.input = [&](const InputEvent& event) { screen.Handle(event); },
                 .toPixels = [&](Vec2 place) { return screen.ToPixels(place); },
                 .resize = [this](Vec2 pixels) { painter.Resize(pixels); }},
                "benchmark", text);
  script.Start();
  while (!script.Done()) frameOf ? frameOf() : world.Step(frameSeconds);
  if (!script.Error().empty()) throw std::runtime_error(script.Error());
}

void PlayedGame::Frame() {
  world.Step(frameSeconds);
  painter.Record();
  painter.Paint();
}

double PlayedGame::ThreadSeconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

void TimedGame::TimedFrame() {
  Services::Current().network->Settle();  // the operator's own work doesn't count
  const double start = ThreadSeconds();
  Frame();
  frames.push_back((ThreadSeconds() - start) * 1000);
}

void TimedGame::Report(benchmark::State& state) {
  std::ranges::sort(frames, std::greater());
  state.counters["worst_ms"] = frames[0];
  state.counters["second_ms"] = frames[1];
  state.counters["over_16ms"] =
      static_cast<double>(std::ranges::count_if(frames, [](double frame) { return frame > 16; }));
  state.counters["median_ms"] = frames[frames.size() / 2];
  state.SetIterationTime(frames[0] / 1000);
}
