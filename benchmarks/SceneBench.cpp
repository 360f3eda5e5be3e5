#include <benchmark/benchmark.h>

#include "cards/db/DatabaseManager.h"
#include "engine/draw/Rasterizer.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Sprites.h"
#include "engine/ui/Templates.h"
#include "operator/Operator.h"
#include "services/Services.h"

namespace {

// The longest of a scene's first frames: what the player feels as a stutter.
void OpenScene(benchmark::State& state, const std::string& name) {
  InstallPlatform();
  const auto data = std::filesystem::temp_directory_path() / fmt::format("scene-bench-{}", getpid());
  for (auto _ : state) {
    Operator host{{.now = [] { return int64_t{1'700'000'000'000}; }}};
    World world;
    world.Get<Screen>().SetPixels({1080, 1920});
    world.Get<Sprites>().sharpensLater = true;
    Services::Open(world, {.data = data, .host = &host});
    DatabaseManager::CreateDBManager();
    Templates::InstallScenes(world);
    world.scenes.Load(name);
    DisplayList list;
    FrameBuffer frame;
    frame.Resize(1080, 1920);
    Rasterizer rasterizer;
    double longest = 0;
    for (int i = 0; i < 30; ++i) {
      const double start = Clock::RealSeconds();
      world.Step(1.0 / 60);
      list.Clear();
      world.Get<Screen>().Record(list);
      rasterizer.Draw(list, frame);
      longest = std::max(longest, Clock::RealSeconds() - start);
    }
    state.SetIterationTime(longest);
  }
  std::filesystem::remove_all(data);
}

[[maybe_unused]] const bool registered = [] {
  for (const std::string& name : Assets::List("scenes")) {
    benchmark::RegisterBenchmark(("OpenScene/" + name).c_str(), OpenScene, name)
        ->UseManualTime()
        ->Iterations(5)
        ->Unit(benchmark::kMillisecond);
  }
  return true;
}();

}  // namespace
