#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "onboarding/games/TeachingGame.h"

namespace {

// The second match: ending a turn, and energy that is saved for later. One hand has to do for all of it.
struct Tutorial2Controller : TeachingGame {
  Ref<CanvasGroup> playButtonCanvasGroup;

  void SetUpTable() override {
    playButtonCanvasGroup = battle->object().Find("endTurnButton")->GetOrAdd<CanvasGroup>();
    playButtonCanvasGroup->opacity = 0;
  }
  void DrawnCards(int, int turn) override {
    if (turn != 0) return;
    HoldFor(3);
    Show(0);
  }
  void StartOfTurn(int round, int turn) override {
    TeachingGame::StartOfTurn(round, turn);
    gameMaster->dontDrawCards = true;
    gameMaster->allowPlay = turn == 1;
    if (turn == 0) Hide(0);
    if (turn < 3) Show(std::array{1, 3, 4}.at(static_cast<size_t>(turn)));
  }
  void CardsPlayed(int round, int turn, const GameCards& cardsInPlay) override {
    TeachingGame::CardsPlayed(round, turn, cardsInPlay);
    if (turn == 0) {
      gameMaster->allowPlay = !cardsInPlay.empty();
      if (cardsInPlay.empty()) return Hide(2);
      Hide(1);
      Show(2);
      TweenTo(playButtonCanvasGroup, Property::Opacity, 1, 0.3);
    } else if (turn == 2) {
      gameMaster->allowPlay = cardsInPlay.size() == 2;
      if (gameMaster->allowPlay) Hide(4);
    }
  }
  void CardsResolving(int, int turn) override {
    if (turn == 0) Hide(2), Show(6);
    if (turn == 1) Hide(3);
    if (turn == 2) Show(5);
  }
  void EndOfTurn(int, int turn) override {
    if (turn == 0) Hide(6);
    if (turn == 2) Hide(5);
  }
};
Registered<Tutorial2Controller> registered;

}  // namespace
