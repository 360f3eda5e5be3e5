#include <benchmark/benchmark.h>

#include <thread>

#include "benchmarks/PlayedGame.h"

namespace {

// What a player does for a while, and sees for the first time.
struct Moment {
  const char* name;
  const char* scene;
  const char* before;  // nothing of this is measured
  const char* script;
};

const Moment moments[] = {
    // Ten seconds in which cards breathe on the stage, banners change and sparks rise.
    {"Home", "HomeScreen", "waitfor matchButton 30", "wait 12"},
    {"ChoosesAvatar", "OnboardingScene", "waitfor heroImage 30",
     "wait 2\ntap 540 1150\nwait 1\ntap 850 1150\nwait 1\ntap nextButton\nwait 2"},
    {"Introduction", "IntroScene", "waitfor skipButton 30",
     "wait 3\ntap resumeButton\nwait 3\ntap resumeButton\nwait 3\ntap resumeButton\nwait 3\ntap "
     "resumeButton\n"
     "wait 3"},
    // Two full-screen pictures clash, one flies away, and the rewards are counted.
    {"MatchWon", "EndScreens", "waitfor EndScreens 30\nwait 1",
     "tap \"league won\"\nwaitfor nextButton 30\nwait 2\ntap nextButton\nwait 3"},
    {"MatchLost", "EndScreens", "waitfor EndScreens 30\nwait 1",
     "tap \"casual lost\"\nwaitfor nextButton 30\nwait 2\ntap nextButton\nwait 3"},
    {"ArenaShield", "GameScene", "waitfor roundToken 30\nwait 7",
     "tap roundToken\nwait 2\ntap 540 1500\nwait 1"},
    // All rounds and turns of a battle.
    {"History", "GameScene",
     "waitfor roundToken 30\nwait 7\ndrag 130 360 220 800\ndrag 340 360 540 800\ntap 900 105\nwait 2\nagain "
     "4 "
     "logBookButton\nwait 3",
     "tap logBookButton\nwait 2\ndrag 700 500 700 1500\nwait 1"},
};

void Play(benchmark::State& state, const Moment& moment) {
  for (auto _ : state) {
    TimedGame game;
    game.Load(moment.scene);
    game.Play(moment.before);
    for (int i = 0; i < 30; ++i) game.Frame();
    game.Play(moment.script, [&] {
      const double began = Clock::RealSeconds();
      game.TimedFrame();
      // Threads get the time that a player gives them.
      std::this_thread::sleep_for(std::chrono::duration<double>(1.0 / 60 - (Clock::RealSeconds() - began)));
    });
    game.Report(state);
  }
}

[[maybe_unused]] const bool registered = [] {
  for (const Moment& moment : moments) {
    benchmark::RegisterBenchmark((std::string("Moment/") + moment.name).c_str(), Play, moment)
        ->UseManualTime()
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  }
  return true;
}();

}  // namespace
