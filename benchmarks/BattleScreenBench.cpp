#include <benchmark/benchmark.h>

#include "battle/view/UIController.h"
#include "battle/view/effects/ArenaDressing.h"
#include "battle/view/effects/CardAnimation.h"
#include "battle/view/effects/CardTint.h"
#include "battle/view/effects/VFXPowerRing.h"
#include "benchmarks/PlayedGame.h"

namespace {

// How long the frames took, on one thread.
struct FrameTimes {
  double total = 0, worst = 0, worstAt = 0;
  int64_t frames = 0, late = 0;

  void Take(PlayedGame& game) {
    constexpr double budget = 0.016;
    const double start = PlayedGame::ThreadSeconds();
    game.Frame();
    const double seconds = PlayedGame::ThreadSeconds() - start;
    if (seconds > worst) worst = seconds, worstAt = static_cast<double>(frames) / 60;
    late += seconds > budget;
    total += seconds;
    frames++;
  }
  void Report(benchmark::State& state) const {
    state.counters["frames"] = static_cast<double>(frames);
    state.counters["late"] = static_cast<double>(late);
    state.counters["mean_ms"] = total / static_cast<double>(frames) * 1000;
    state.counters["worst_ms"] = worst * 1000;
    state.counters["worst_at_s"] = worstAt;
  }
};

GameMaster& OpenBattle(PlayedGame& game) {
  game.Load("GameScene");
  game.Play("waitfor roundToken 30\nwait 0.5");
  game.Frame();
  return *game.world.Find("endTurnButton")->GetInParent<UIController>()->gameMaster;
}

// Plays as many cards as can be paid for.
void PlayTurn(GameMaster& match) {
  int slot = 0;
  for (GameCard* card : match.myPlayerValues.CardsInHand())
    if (slot < 3 && match.PlaceCard(*card, static_cast<CardInPlaySlot>(slot))) slot++;
  match.PlayCards();
}

// All frames of a battle against the bot, from its first arena until the result is told, drawn by one thread.
void WholeBattle(benchmark::State& state) {
  FrameTimes times;
  for (auto _ : state) {
    PlayedGame game;
    GameMaster& match = OpenBattle(game);
    int rests = 0;  // frames in which the player looks at the cards
    while (!match.gameOver) {
      times.Take(game);
      rests = match.DragEnabled() && match.allowPlay ? rests + 1 : 0;
      if (rests == 30) PlayTurn(match);
    }
    for (int frame = 0; frame < 300; frame++) times.Take(game);
  }
  times.Report(state);
}
BENCHMARK(WholeBattle)->Iterations(1)->Unit(benchmark::kSecond);

// All six cards on the table are locked and burn when an ability changes every one of them, in a gust of
// wind.
void BusiestMoment(benchmark::State& state) {
  Ability lock, burn, change;
  lock.abilityEffect = AbilityEffectEnum::LOCK;
  burn.abilityEffect = AbilityEffectEnum::BURN;
  change.abilityEffect = AbilityEffectEnum::POWER;
  FrameTimes times;
  for (auto _ : state) {
    PlayedGame game;
    GameMaster& match = OpenBattle(game);
    while (!match.DragEnabled()) game.Frame();
    for (PlayerValues* side : match.SidesInOrder()) side->energyStartOfTurn = 99;  // six cards are played
    PlayTurn(match);
    while (match.gameState != MatchState::GameState::RESOLVING_CARDS) game.Frame();
    for (int frame = 0; frame < 60; frame++) game.Frame();  // the opponent's cards turn over
    auto* arena = game.world.Find<ArenaDressing>();
    arena->ChangeArena("LOL");
    for (int frame = 0; frame < 60; frame++) game.Frame();
    const auto forEachCard = [&](auto work) {
      for (PlayerValues* side : match.SidesInOrder())
        for (GameCard* card : side->CardsInPlay()) work(*card);
    };
    forEachCard([&](GameCard& card) {
      card.effects.emplace_back(card, lock, 1);
      card.effects.emplace_back(card, burn, 5);
    });
    for (int frame = 0; frame < 60; frame++) game.Frame();
    arena->BlowWind(250);
    auto* view = game.world.Find<UIController>();
    GameCard& source = *match.myPlayerValues.CardsInPlay().front();
    view->AbilityActive(source, true, 0);
    forEachCard([&](GameCard& card) {
      constexpr int most = 20;  // that any ability gives to several cards
      AbilityEffect effect(source, change, card.IsOpponents() ? -most : most);
      view->ShowTargetingLine(effect, card.abilityTarget);
      view->ShowEffect(effect, card.abilityTarget);
    });
    for (int frame = 0; frame < 120; frame++) times.Take(game);
  }
  times.Report(state);
}
BENCHMARK(BusiestMoment)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
