#pragma once
#include <benchmark/benchmark.h>

#include "engine/core/World.h"
#include "engine/ui/ScreenPainter.h"
#include "operator/Operator.h"

// The game with a player and a local operator, drawn on a phone's screen by one thread.
class PlayedGame {
 public:
  PlayedGame();
  ~PlayedGame();

  void Load(const std::string& scene);  // with a guest, unless it is the launch screen
  // Carries out a script's commands, one a line: without drawing, unless told what to do for each frame.
  void Play(const std::string& script, const std::function<void()>& frameOf = {});
  void Frame();                   // 1/60 of a second, and its picture
  static double ThreadSeconds();  // of work that this thread has done

  Operator host{{.now = [] { return int64_t{1'700'000'000'000}; }}};
  World world;
  ScreenPainter painter{world};

 private:
  std::filesystem::path data;
};

// One that counts how long its frames take.
struct TimedGame : PlayedGame {
  std::vector<double> frames;  // milliseconds
  void TimedFrame();
  void Report(benchmark::State& state);
};
