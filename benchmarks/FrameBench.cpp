#include <benchmark/benchmark.h>
#include <time.h>

#include "benchmarks/BattleStage.h"
#include "benchmarks/PlayedGame.h"
#include "engine/draw/Pictures.h"

namespace {

// A screen as a player meets it, and what goes on there while frames are drawn.
struct Screenplay {
  const char* name;
  const char* scene;
  std::string script;
  void (*build)(World& world) = nullptr;  // puts more on it
};

constexpr const char* signIn = "waittext \"Play now\" 30\nwait 2";
constexpr const char* home = "waittext \"Play now\" 30\ntap \"Play now\"\nwaitfor HomeScreen 30\nwait 3";

const std::string search =
    "waitfor matchButton 30\nwait 1\ntap matchButton\nwaitfor selectDeckButton\nwait 0.5\n"
    "tap selectDeckButton\nwaitfor playButton\nwait 0.5\ntap playButton\n";

const Screenplay screenplays[] = {
    {"SignIn", "AppLaunchScene", signIn},
    {"RestingHome", "AppLaunchScene", home},
    {"FullBattle", "AppLaunchScene", home, BuildBattleStage},
    {"Rewards", "EffectsGallery", "waitfor reward 30\nwait 1\ntap reward"},
    {"Albums", "Gallery", "waitfor Gallery 30\nwait 0.5\ntap Albums\nwait 1"},
    {"Cards", "Gallery", "waitfor Gallery 30\nwait 0.5\ntap Cards\nwait 3"},
    {"CardsScroll", "Gallery", "waitfor Gallery 30\nwait 0.5\ntap Cards\nwait 3\ndrag 540 500 540 1500"},
    {"ShowcaseScroll", "Showcase", "waitfor Showcase\nwait 2\ndrag 540 700 540 1400"},
    {"CardTurns", "Gallery", "waitfor Gallery 30\nwait 0.5\ntap Cards\nwait 3\ntap largeCard"},
    {"PopupOpens", "Gallery", "waitfor Gallery 30\nwait 0.5\ntap Popups\nwait 1\ntap ask"},
    {"SearchForOpponent", "HomeScreen", search + "waitfor gameTips\nwait 1"},
    {"Versus", "HomeScreen", search + "waitfor vsText 40"},
    {"Victory", "EndScreens", "waitfor EndScreens 30\nwait 0.5\ntap \"casual won\""},
    {"Trophies", "EndScreens",
     "waitfor EndScreens 30\nwait 0.5\ntap \"league won\"\nwaitfor nextButton\ntap nextButton"},
    {"SettingsOpens", "Gallery", "waitfor Gallery 30\nwait 0.5\ntap Popups\nwait 1\ntap settings"},
};

double ThreadSeconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// What each frame costs one thread: the mean, and the worst, which the player feels as a stutter.
void Frames(benchmark::State& state, const Screenplay& play) {
  PlayedGame game;
  game.Load(play.scene);
  std::vector<double> frames;
  const auto measured = [&] {
    const double start = ThreadSeconds();
    game.Frame();
    return frames.emplace_back(ThreadSeconds() - start);
  };
  // What lies before the last step the player has seen already.
  const size_t last = play.script.rfind('\n') + 1;
  game.Play(play.script.substr(0, last), [&] { game.Frame(); });
  game.Play(play.script.substr(last), measured);
  if (play.build) play.build(game.world);
  for (auto _ : state) state.SetIterationTime(measured());
  std::ranges::sort(frames);
  state.counters["median_ms"] = frames[frames.size() / 2] * 1000;
  state.counters["worst_ms"] = frames.back() * 1000;
  if (const char* folder = std::getenv("SHOTS"))
    SavePng(fmt::format("{}/{}.png", folder, play.name), game.painter.Seen());
}

[[maybe_unused]] const bool registered = [] {
  for (const Screenplay& play : screenplays) {
    benchmark::RegisterBenchmark((std::string("Frames/") + play.name).c_str(), Frames, play)
        ->UseManualTime()
        ->Iterations(120)
        ->Unit(benchmark::kMillisecond);
  }
  return true;
}();

}  // namespace
