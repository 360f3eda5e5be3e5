// A live match that this device has lost, by being killed, is played again from both sides' records: unseen
// and without pauses, up to the first turn that isn't complete. The rules and the seeds make the rest the
// same.
#include "battle/engine/match/GameMaster.h"

void GameMaster::BeginReplay() {
  if (!isMultiplayerGame || playerData->turnData.empty()) return;
  isReplaying = true;
  shownView = std::exchange(view, &silentView);
  // The record of the first turn lists the deck as it was shuffled.
  for (const auto& [code, place] : playerData->turnData.begin()->second.cards) myDeckCodes.push_back(code);
}

void GameMaster::EndReplay() {
  if (!std::exchange(isReplaying, false)) return;
  view = shownView;
  view->MatchResumed();
  if (!gameOver) multiplayerController->PublishTurn(roundNumber, turnNumber);
}

// Returns whether the player had ended the turn already.
bool GameMaster::ReplayTurn() {
  const std::string key = PlayerData::TurnKey(roundNumber, turnNumber);
  const TurnObject* mine = replayedTurns.Find(key);
  if (!mine || !mine->complete) {
    EndReplay();
    return false;
  }
  for (const auto& [code, place] : mine->cards) {
    GameCard* card = myPlayerValues.FindCard(code);
    if (card && place >= 10)
      myPlayerValues.MoveCard(*card, CardPosition::IN_PLAY, static_cast<CardInPlaySlot>(place - 10), true);
  }
  PlayCardsUpdated();
  if (!opponentTurnComplete) EndReplay();
  PlayCards();
  return true;
}
