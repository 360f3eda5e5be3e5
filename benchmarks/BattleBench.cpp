/*
 * Times PlayCards alone on a board where the cards carry abilities. The abilities are registered
 * once, then each pass begins a battle, places A, B and C and reads the clock around the one call
 * that matters.
 */
#include <benchmark/benchmark.h>

#include "tests/battle/engine/TestBattle.h"

namespace {

// Three cards against three, each with an ability: from the end of the turn to the cards' return to the
// decks.
void ResolveFullBoard(benchmark::State& state) {
  TestBattle battle;
  battle.Ability("A", R"("value": 5, "target": "PLAYER_HAND")")
      .Ability(
          "B",
          R"("value": 3, "target": "ADJACENT_CARDS", "condition1": "PLAYED_IN_SLOT", "conditionValue1": 1)")
      .Ability("C",
               R"("value": 2, "target": "THIS_CARD", "modTarget": "BOTH_HANDS", "modTargetAlbum": "SEA")")
      .Ability("X", R"("effect": "LOCK", "target": "RANDOM_OPPONENT_CARD_IN_HAND", "duration": "NEXT_TURN")")
      .Ability("Y", R"("value": -4, "target": "OPPOSITE_CARD")")
      .Ability("Z",
               R"("trigger": "ON_RECYCLE", "effect": "POWER_TURN", "value": 3, "duration": "THIS_TURN")");
  for (auto _ : state) {
    battle.Begin();
    // Slot 0 gets card "A", slot 1 "B" and slot 2 "C".
    for (int slot = 0; slot < 3; slot++) battle.Place(std::string(1, "ABC"[slot]), slot);
    const auto start = std::chrono::steady_clock::now();
    battle.match->PlayCards();
    // Handing over the seconds by hand keeps Begin and Place out of the result.
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
}
BENCHMARK(ResolveFullBoard)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
