// A live match that this device has lost, by being killed, is played again from both sides' records: unseen
// and without pauses, up to the first turn that wasn't played to its end. The rules and the seeds make the
// rest the same.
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
  if (roundLozenges.empty()) return;  // the match was over before it could be played again
  view->MatchResumed();
  if (!gameOver) multiplayerController->PublishMatch();
}

// The running turn as the player ended it before the match was lost; null when that is still to come.
const TurnObject* GameMaster::PlayedTurn() const {
  const TurnObject* turn = replayedTurns.Find(PlayerData::TurnKey(roundNumber, turnNumber));
  return turn && turn->complete ? turn : nullptr;
}

void GameMaster::ReplayTurn() {
  PlaceCardsAgain();
  if (!opponentTurnComplete) EndReplay();
  PlayCards();
}

// As they lay when the match was lost.
void GameMaster::PlaceCardsAgain() {
  const TurnObject* turn = replayedTurns.Find(PlayerData::TurnKey(roundNumber, turnNumber));
  if (!turn) return;
  for (const auto& [code, place] : turn->cards) {
    GameCard* card = myPlayerValues.FindCard(code);
    if (card && place >= firstSlot && place <= lastSlot)
      myPlayerValues.MoveCard(*card, CardPosition::IN_PLAY, static_cast<CardInPlaySlot>(place - firstSlot),
                              true);
  }
  PlayCardsUpdated();
}
