#include <benchmark/benchmark.h>

#include "benchmarks/PlayedGame.h"

namespace {

// All frames of a pack's opening, from the wrapper to the last card, drawn by one thread.
void PackOpening(benchmark::State& state) {
  std::vector<double> frames;  // milliseconds
  for (auto _ : state) {
    PlayedGame game;
    game.Load("HomeScreen");
    game.Play("waitfor unopenedPacksButton 30\nwait 1\ntap unopenedPacksButton");
    game.Play("waitfor pack", [&] { game.Frame(); });  // the faces are drawn behind the loading view
    game.Play(
        "waitfor startButton\nwait 2\ntap startButton\nwaitfor nextCardButton\nwait 1\ntap "
        "nextCardButton\nwait 1\n"
        "again 2 continueButton\nwait 4",
        [&] {
          const double start = PlayedGame::ThreadSeconds();
          game.Frame();
          frames.push_back((PlayedGame::ThreadSeconds() - start) * 1000);
        });
  }
  std::ranges::sort(frames, std::greater());
  state.counters["worst_ms"] = frames[0];
  state.counters["over_16ms"] =
      static_cast<double>(std::ranges::count_if(frames, [](double frame) { return frame > 16; }));
  state.counters["median_ms"] = frames[frames.size() / 2];
}
BENCHMARK(PackOpening)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
