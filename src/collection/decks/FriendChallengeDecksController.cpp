#include "collection/decks/FriendChallengeDecksController.h"

#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/MatchmakingManager.h"

namespace {
Registered<FriendChallengeDecksController> registered;
}

void FriendChallengeDecksController::Bind(Binder& bind) {
  DeckSceneController::Bind(bind);
  bind("playLabel", playLabel);
  bind.Action("BackButtonPressed", &FriendChallengeDecksController::BackButtonPressed);
}

void FriendChallengeDecksController::Start() {
  // The other one has left while this screen was on its way.
  if (!GameStaticData::gameConfig)
    return MatchmakingManager::Instance()->AbandonGame("Opponent left the game.");
  DeckSceneController::Start();
  if (config->acceptedGameNotification) StartRoutine(StartInTime());
}

void FriendChallengeDecksController::ShowDecks(const LoadedDecks& loaded) {
  LoadedDecks playable = loaded;
  std::erase_if(playable.decks, [](const RWDeck& deck) { return !deck.DeckIsComplete(); });
  if (playable.decks.empty()) return BackButtonPressed();
  if (playable.selectedDeck && !playable.selectedDeck->DeckIsComplete()) playable.selectedDeck.reset();
  DeckSceneController::ShowDecks(playable);
}

// Whoever took up a league game that waits for an opponent has no time to lose.
Routine FriendChallengeDecksController::StartInTime() {
  while (true) {
    for (int seconds = 10; seconds >= 0; --seconds) {
      playLabel->SetText(Localised::Of("CHOOSE DECK - [NUMBER]", seconds));
      if (seconds > 0) co_await Seconds(1);
    }
    GoButtonPressed(false);  // nothing happens while the decks are still on their way
  }
}

void FriendChallengeDecksController::BackButtonPressed() { MatchmakingManager::Instance()->AbandonGame(); }
