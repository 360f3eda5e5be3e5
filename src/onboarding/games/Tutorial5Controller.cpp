#include "app/AnalyticsManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "onboarding/games/TeachingGame.h"
#include "services/Services.h"

namespace {

// The last match is a real one, with the player's own deck.
struct Tutorial5Controller : TeachingGame {
  void OnEnable() override {
    if (RemoteConfigVariablesManager::GetBoolVariable("tutorial3StarterPack")) SetReadyToStart(true);
  }
  void StartOfTurn(int round, int turn) override {
    TeachingGame::StartOfTurn(round, turn);
    if (round == 0 && turn == 0) Show(0);
  }
  void CardsResolving(int round, int turn) override {
    if (round == 0 && turn == 0) Hide(0);
  }
  void EndOfTurn(int, int) override {}
  void GameWon() override {
    TeachingGame::GameWon();
    AnalyticsManager::TutorialCompleted();
    Services::Current().preferences.SetText("tutorial_completed", "True");
  }
};
Registered<Tutorial5Controller> registered;

}  // namespace
