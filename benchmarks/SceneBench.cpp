#include <benchmark/benchmark.h>

#include <thread>

#include "benchmarks/PlayedGame.h"
#include "engine/ui/Assets.h"

namespace {

// A player at home opens a screen for the first time: the longest frame until it has come is what they feel
// as a stutter.
void OpenScene(benchmark::State& state, const std::string& name) {
  std::vector<double> frames;  // milliseconds
  for (auto _ : state) {
    PlayedGame game;
    game.Load("HomeScreen");
    game.Play("waitfor matchButton 30\nwait 1");
    for (int i = 0; i < 30; ++i) game.Frame();
    game.world.scenes.Load(name);
    for (int i = 0; i < 90; ++i) {
      const double start = PlayedGame::ThreadSeconds(), began = Clock::RealSeconds();
      game.Frame();
      frames.push_back((PlayedGame::ThreadSeconds() - start) * 1000);
      // Threads and requests get the time that a player gives them.
      std::this_thread::sleep_for(std::chrono::duration<double>(1.0 / 60 - (Clock::RealSeconds() - began)));
    }
  }
  const auto worst = std::ranges::max_element(frames);
  state.counters["worst_ms"] = *worst;
  state.counters["worst_frame"] = static_cast<double>(worst - frames.begin());
  state.counters["over_16ms"] =
      static_cast<double>(std::ranges::count_if(frames, [](double frame) { return frame > 16; }));
}

[[maybe_unused]] const bool registered = [] {
  for (const std::string& name : Assets::List("scenes")) {
    benchmark::RegisterBenchmark(("OpenScene/" + name).c_str(), OpenScene, name)
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  }
  return true;
}();

}  // namespace
