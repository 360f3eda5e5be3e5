#include "onboarding/games/TeachingGame.h"

namespace {

// The fourth match goes over several rounds, each in an arena of its own.
struct Tutorial4Controller : TeachingGame {
  // By turn and three for each round. A step is shown when its turn starts.
  struct Turn {
    size_t step;
    size_t least, most;   // cards with which the turn may end
    bool hidesWithCards;  // else once the turn is over
  };
  static constexpr std::array turns = {Turn{0, 1, 1, true},  Turn{1, 2, 2, false}, Turn{2, 1, 1, true},
                                       Turn{4, 2, 2, false}, Turn{5, 1, 1, true},  Turn{6, 0, 3, false},
                                       Turn{7, 3, 3, true},  Turn{8, 2, 3, false}, Turn{9, 1, 3, true}};
  static constexpr size_t secondRound = 3, lastRound = 10, score = 11;  // steps between turns

  // Null when the match is longer than what is taught: then the player is free.
  static const Turn* At(int round, int turn) {
    const auto place = static_cast<size_t>(round * turnsPerRound + turn);
    return turn < turnsPerRound && place < turns.size() ? &turns.at(place) : nullptr;
  }

  void RoundStarting(int round) override {
    if (round == 1 || round == 2)
      StartRoutine(Explain(round == 1 ? secondRound : lastRound, round == 1 ? 0 : 0.5));
  }
  // The arena's banner stands meanwhile, and takes the light with it.
  Routine Explain(size_t step, double delay) {
    waitForTutorial = true;
    if (delay > 0) co_await Seconds(delay);
    Show(step);
    co_await WhenRead(3.5, [this] { waitForTutorial = false; });
    Hide(step);
  }

  void StartOfTurn(int round, int turn) override {
    const Turn* taught = At(round, turn);
    gameMaster->allowPlay = !taught || taught->least == 0;
    TeachingGame::StartOfTurn(round, turn);
    if (taught) Show(taught->step);
  }
  void CardsPlayed(int round, int turn, const GameCards& cardsInPlay) override {
    TeachingGame::CardsPlayed(round, turn, cardsInPlay);
    const Turn* taught = At(round, turn);
    if (!taught) return;
    gameMaster->allowPlay = cardsInPlay.size() >= taught->least && cardsInPlay.size() <= taught->most;
    OpenHand(round, turn, cardsInPlay.size() < taught->most);
    if (taught->hidesWithCards && cardsInPlay.size() == taught->least) Hide(taught->step);
  }
  void CardsResolving(int round, int turn) override {
    if (const Turn* taught = At(round, turn)) Hide(taught->step);
    if (round == 1 && turn == 1) Show(score);
  }
  void EndOfTurn(int round, int turn) override {
    if (round == 1 && turn == 1) Hide(score);
  }
};
Registered<Tutorial4Controller> registered;

}  // namespace
