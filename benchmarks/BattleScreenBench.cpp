#include <benchmark/benchmark.h>
#include <time.h>

#include "battle/view/UIController.h"
#include "benchmarks/PlayedGame.h"
#include "engine/ui/Sprites.h"

namespace {

double ThreadSeconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Plays as many cards as can be paid for.
void PlayTurn(GameMaster& match) {
  int slot = 0;
  for (GameCard* card : match.myPlayerValues.CardsInHand())
    if (slot < 3 && match.PlaceCard(*card, static_cast<CardInPlaySlot>(slot))) slot++;
  match.PlayCards();
}

// All frames of a battle against the bot, from its first arena to the result, drawn by one thread.
void WholeBattle(benchmark::State& state) {
  constexpr double budget = 0.016;
  double worst = 0, worstAt = 0;
  int64_t frames = 0, late = 0;
  for (auto _ : state) {
    PlayedGame game;
    game.world.Get<Sprites>().sharpensLater = true;  // as in a window
    game.Load("GameScene");
    game.Play("waitfor roundToken 30\nwait 0.5");
    GameMaster& match = *game.world.Find("endTurnButton")->GetInParent<UIController>()->gameMaster;
    game.Frame();
    int rests = 0;  // frames in which the player looks at the cards
    while (!match.gameOver) {
      const double start = ThreadSeconds();
      game.Frame();
      const double seconds = ThreadSeconds() - start;
      if (seconds > worst) worst = seconds, worstAt = static_cast<double>(frames) / 60;
      late += seconds > budget;
      frames++;
      rests = match.DragEnabled() && match.allowPlay ? rests + 1 : 0;
      if (rests == 30) PlayTurn(match);
    }
  }
  state.counters["frames"] = static_cast<double>(frames);
  state.counters["late"] = static_cast<double>(late);
  state.counters["worst_ms"] = worst * 1000;
  state.counters["worst_at_s"] = worstAt;
}
BENCHMARK(WholeBattle)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
