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
    {"ChoosesAvatar", "OnboardingScene", "waitfor heroImage 30", R"(wait 2
tap 540 1150
wait 1
tap 850 1150
wait 1
tap nextButton
wait 2)"},
    {"Introduction", "IntroScene", "waitfor skipButton 30", R"(wait 3
tap resumeButton
wait 3
tap resumeButton
wait 3
tap resumeButton
wait 3
tap resumeButton
wait 3)"},
    // Two full-screen pictures clash, one flies away, and the rewards are counted.
    {"MatchWon", "EndScreens", "waitfor EndScreens 30\nwait 1", R"(tap "league won"
waitfor nextButton 30
wait 2
tap nextButton
wait 3)"},
    {"MatchLost", "EndScreens", "waitfor EndScreens 30\nwait 1", R"(tap "casual lost"
waitfor nextButton 30
wait 2
tap nextButton
wait 3)"},
    {"ArenaShield", "GameScene", "waitfor roundToken 30\nwait 7", R"(tap roundToken
wait 2
tap 540 1500
wait 1)"},
    // All rounds and turns of a battle.
    {"History", "GameScene", R"(waitfor roundToken 30
wait 7
drag 130 360 220 800
drag 340 360 540 800
tap 900 105
wait 2
again 4 logBookButton
wait 3)",
     R"(tap logBookButton
wait 2
drag 700 500 700 1500
wait 1)"},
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
