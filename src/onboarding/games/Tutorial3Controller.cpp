#include "app/AnalyticsManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "onboarding/games/TeachingGame.h"

namespace {

// The third match: what abilities do, and cards that belong together.
struct Tutorial3Controller : TeachingGame {
  // One place on each side: a card that weakens the one opposite can't miss it.
  void SetUpTable() override { ShowOuterSlots(false); }
  void StartOfTurn(int round, int turn) override {
    TeachingGame::StartOfTurn(round, turn);
    gameMaster->allowPlay = false;
    gameMaster->dontDrawCards = true;
    Hide(3);
    if (turn < 3) Show(static_cast<size_t>(2 * turn));
  }
  void CardsPlayed(int round, int turn, const GameCards& cardsInPlay) override {
    TeachingGame::CardsPlayed(round, turn, cardsInPlay);
    const bool any = !cardsInPlay.empty();
    gameMaster->allowPlay = turn == 2 ? cardsInPlay.size() == 3 : any;
    if (turn == 0) {
      if (any) Hide(0);
      any ? Show(1) : Hide(1);
    } else if (turn == 1 && any) {
      Hide(2);
    }
  }
  void CardsResolving(int, int turn) override {
    if (turn == 0) Hide(1);
    if (turn == 2) Hide(4);
  }
  void EndOfTurn(int, int turn) override {
    if (turn == 2) Show(5);
  }
  // Here the number of the next turn is told.
  void EndRecycleCards(int, int turn) override {
    if (turn != 2) return;
    ShowOuterSlots(true);
    Show(3);
    HoldFor(1);
  }
  // With the short road this is the last one.
  void GameWon() override {
    TeachingGame::GameWon();
    if (RemoteConfigVariablesManager::GetBoolVariable("tutorial3StarterPack"))
      AnalyticsManager::TutorialCompleted();
  }
};
Registered<Tutorial3Controller> registered;

}  // namespace
