#include "matches/challenges/FriendChallengeDecksController.h"

#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/challenges/FriendRoom.h"
#include "services/MatchRooms.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FriendChallengeDecksController> registered;
}

void FriendChallengeDecksController::Bind(Binder& bind) {
  DeckSceneController::Bind(bind);
  bind("playLabel", playLabel);
  bind.Action("BackButtonPressed", std::function([this](Object&) { AbandonGame(); }));
}

void FriendChallengeDecksController::Start() {
  DeckSceneController::Start();
  MatchRooms& rooms = FriendRoom::Rooms();
  rooms.playerLeft.Add(this, [this](const RoomPlayer& player) {
    if (!player.isInactive) AbandonGame(Localised::Of("Opponent left the game."));
  });
  rooms.joinRoomFailed.Add(
      this, [this](int, const std::string&) { AbandonGame(Localised::Of("Disconnected from server.")); });
  rooms.disconnected.Add(this, [this](DisconnectCause) { After(1, [this] { ComeBack(); }); });
  if (config && config->acceptedGameNotification) StartRoutine(StartInTime());
}

// The place in the room is kept for a while.
void FriendChallengeDecksController::ComeBack() {
  if (!FriendRoom::Rooms().ReconnectAndRejoin()) AbandonGame(Localised::Of("Disconnected from server."));
}

void FriendChallengeDecksController::ShowDecks(const LoadedDecks& loaded) {
  LoadedDecks playable = loaded;
  std::erase_if(playable.decks, [](const RWDeck& deck) { return !deck.DeckIsComplete(); });
  if (playable.decks.empty()) return AbandonGame();
  if (playable.selectedDeck && !playable.selectedDeck->DeckIsComplete()) playable.selectedDeck.reset();
  DeckSceneController::ShowDecks(playable);
}

// Whoever took up a league game that waits for an opponent has no time to lose.
Routine FriendChallengeDecksController::StartInTime() {
  for (int seconds = 10; seconds >= 0; --seconds) {
    playLabel->SetText(Localised::Of("CHOOSE DECK - [NUMBER]", seconds));
    co_await Seconds(1);
  }
  GoButtonPressed(false);
}

void FriendChallengeDecksController::AbandonGame(const std::string& reason) {
  FriendRoom::Rooms().disconnected.RemoveOwner(this);
  FriendRoom::Leave();
  if (!reason.empty()) CanvasOverlay::ShowErrorMessage(reason);
  if (world().scenes.Count() < 2) return SceneUtilities::LoadHomeScreen();
  world().scenes.Unload(world().scenes.SceneOf(object()));
}
