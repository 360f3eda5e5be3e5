// What happens once both players have placed their cards: abilities, scores, the way back to the decks.
#include "battle/engine/match/ComboController.h"
#include "battle/engine/match/GameMaster.h"
#include "engine/data/Log.h"

Routine GameMaster::ResolveCardsInPlay() {
  co_await ComboController::CheckForCombos(myPlayerValues, gameDataTracker);
  co_await RevealOpponentCards();

  // The other device has seen no previews: all effects of this turn are worked out from the same cards on
  // both.
  for (GameCard* card : myPlayerValues.CardsInPlay()) card->WithdrawPreview();
  for (PlayerValues* side : SidesInOrder()) {
    for (GameCard* card : side->CardsInPlay()) {
      co_await side->TriggerAbilities(*card, AbilityTrigger::ON_PLAY);
      view->UpdateManaBar();
      view->UpdateTurnScores();
    }
  }
  for (PlayerValues* side : SidesInOrder())
    for (GameCard* card : side->CardsNotInDeck()) card->UpdateOverlay();
  co_await Seconds(1);
  co_await ResolveGameRulesAbilities(AbilityTrigger::ON_PLAY);
  for (PlayerValues* side : SidesInOrder()) side->energyStartOfTurn -= side->CurrentEnergyCost(true);
  co_await ComboController::CheckForCombos(opponentPlayerValues, gameDataTracker);
  co_await EndCompare();
}

Routine GameMaster::RevealOpponentCards() {
  for (GameCard* card : opponentPlayerValues.CardsInPlay()) {
    card->isFaceUp = true;
    UpdateKnownAbilityOrigins(*card);
    card->UpdateOverlay();
    co_await view->RevealCard(*card);
  }
}

void GameMaster::UpdateKnownAbilityOrigins(const GameCard& card) {
  const auto reveal = [&](std::vector<AbilityEffect>& effects) {
    for (AbilityEffect& effect : effects) effect.isOriginKnown |= effect.agentResponsible == &card;
  };
  for (PlayerValues* side : SidesInOrder()) {
    reveal(side->playerAbilityEffects);
    for (GameCard& other : side->playerCards) reveal(other.effects);
  }
}

Routine GameMaster::EndCompare() {
  if (gameOver) co_return;
  LogInfo("End Compare");
  if (isMultiplayerGame && opponentPlayerValues.HasOverspent()) {
    DeclareGameVoid("minusEnergy");
    co_return;
  }
  for (PlayerValues* side : SidesInOrder()) ScoreTurn(*side);
  co_await Tutorial(&GameTutorialController::EndCompareBeforeScore);
  co_await ShowScores();
  GameEvent turnEvent = ScoredTurn();  // "played before" only once its cards are back in the decks
  if (isMultiplayerGame) Start(multiplayerController->CheckIfTurnInSync(roundNumber, turnNumber));
  if (tutorialController) tutorialController->EndOfTurn(roundNumber, turnNumber);
  DecideRound();
  co_await RecycleCardsInPlay();

  turnNumber++;
  absoluteTurnNumber++;
  co_await Seconds(0.5);
  bool relieved = false;
  for (PlayerValues* side : SidesInOrder()) relieved |= side->CheckLockedCardCount();
  if (relieved) co_await Seconds(1);
  for (PlayerValues* side : SidesInOrder()) {
    side->UpdateEffectsEndOfTurn();
    side->comboCountStartOfTurn = side->comboCount;
  }
  view->UpdateLockStatusUI();
  co_await Tutorial(&GameTutorialController::EndRecycleCards);
  gameHistory.back() = std::move(turnEvent);  // in place of the running turn
  view->UpdateHistory();
  gameDataTracker.TurnPlayed();

  if (turnNumber >= numberOfTurns && myPlayerValues.roundScore != opponentPlayerValues.roundScore) {
    co_await EndRound();
    co_return;
  }
  if (isMultiplayerGame && absoluteTurnNumber >= MatchMoves::mostTurns) {
    EndUndecided();
    co_return;
  }
  gameDataTracker.suddenDeathTurnEnd = turnNumber >= numberOfTurns;
  view->SetTurn(CurrentArena(), turnNumber);
  NextTurnWithDelay(1);
}

void GameMaster::ScoreTurn(PlayerValues& side) {
  side.turnScore = side.DeltaPowerPerTurn();
  for (GameCard* card : side.CardsInPlay()) {
    card->timesPlayed++;
    side.cardsPlayed++;
    side.turnScore += card->GetCurrentPower();
  }
  side.bigshot = std::max(side.bigshot, side.turnScore);
}

Routine GameMaster::ShowScores() {
  PlayerValues& me = myPlayerValues;
  PlayerValues& opponent = opponentPlayerValues;
  opponent.roundScore += opponent.turnScore;
  co_await view->ShowTurnScore(opponent);
  me.roundScore += me.turnScore;
  gameOutcome->turnPlayerScores[PlayerData::TurnKey(roundNumber, turnNumber)] = me.turnScore;
  gameDataTracker.turnScore = me.turnScore;
  gameDataTracker.turnWon = me.turnScore > opponent.turnScore;
  co_await view->ShowTurnScore(me);
  WriteTurnScores();
  if (me.turnScore > opponent.turnScore) me.turnsWon++;
  if (me.turnScore < opponent.turnScore) opponent.turnsWon++;
  co_await Seconds(1.5);
}

void GameMaster::WriteTurnScores() {
  if (!isMultiplayerGame) return;
  const PlayerValues& me = myPlayerValues;
  const PlayerValues& opponent = opponentPlayerValues;
  multiplayerController->WriteTurnScores(roundNumber, turnNumber,
                                         {.myScore = me.turnScore,
                                          .oppScore = opponent.turnScore,
                                          .myEnergyLeft = me.energyStartOfTurn,
                                          .oppEnergyLeft = opponent.energyStartOfTurn,
                                          .myPPT = me.DeltaPowerPerTurn(),
                                          .oppPPT = opponent.DeltaPowerPerTurn(),
                                          .myEPT = me.DeltaEnergyPerTurn(),
                                          .oppEPT = opponent.DeltaEnergyPerTurn()});
}

GameEvent GameMaster::ScoredTurn() const {
  const auto snapshots = [](const PlayerValues& side) {
    GameEvent::Snapshots copies;
    for (const GameCard* card : side.CardsInPlay()) copies.push_back(GameCard::CloneGameCard(*card));
    return copies;
  };
  const PlayerValues& me = myPlayerValues;
  const PlayerValues& opponent = opponentPlayerValues;
  return {.eventType = GameEvent::EventType::GAME_TURN,
          .round = roundNumber,
          .turn = turnNumber,
          .playerPower = me.turnScore,
          .opponentPower = opponent.turnScore,
          .playerPowerPerTurn = me.DeltaPowerPerTurn(),
          .opponentPowerPerTurn = opponent.DeltaPowerPerTurn(),
          .playerEnergy = me.CurrentEnergyCost(true),
          .opponentEnergy = opponent.CurrentEnergyCost(true),
          .playerEnergyPerTurn = me.DeltaEnergyPerTurn(),
          .opponentEnergyPerTurn = opponent.DeltaEnergyPerTurn(),
          .playerCardSnapshots = snapshots(me),
          .opponentCardSnapshots = snapshots(opponent)};
}

// Equal scores decide nothing: the round goes on until a turn makes the difference.
void GameMaster::DecideRound() {
  PlayerValues& me = myPlayerValues;
  PlayerValues& opponent = opponentPlayerValues;
  if (turnNumber + 1 < numberOfTurns || me.roundScore == opponent.roundScore) return;
  const bool won = me.roundScore > opponent.roundScore;
  (won ? me : opponent).roundsWon++;
  gameDataTracker.roundWon = won;
  if (isMultiplayerGame) multiplayerController->SetHostWonRound(won == host, roundNumber);
}

Routine GameMaster::RecycleCardsInPlay() {
  gameState = GameState::RECYCLING_CARDS;
  for (PlayerValues* side : SidesInOrder()) side->RecycleCards();
  for (PlayerValues* side : SidesInOrder()) {
    for (GameCard* card : side->CardsInPlay()) {
      co_await side->TriggerAbilities(*card, AbilityTrigger::ON_RECYCLE);
      side->deckList.push_back(card->cardModel->code);
      view->UpdateLockStatusUI();
    }
  }
  co_await Seconds(0.5);
  co_await ResolveGameRulesAbilities(AbilityTrigger::ON_RECYCLE);
  for (PlayerValues* side : SidesInOrder()) {
    for (GameCard* card : side->CardsInPlay()) {
      side->MoveCard(*card, CardPosition::IN_DECK, CardInPlaySlot::NONE, false);
      co_await Seconds(0.03);
    }
  }
}

Routine GameMaster::EndRound() {
  const int mine = myPlayerValues.roundScore;
  const int theirs = opponentPlayerValues.roundScore;
  gameOutcome->rounds[std::to_string(roundNumber)] = mine - theirs;
  gameOutcome->roundPlayerScores[std::to_string(roundNumber)] = mine;
  view->SetResult(CurrentArena(), mine, theirs);
  gameHistory.push_back({.eventType = GameEvent::EventType::END_OF_ROUND,
                         .round = roundNumber,
                         .turn = turnNumber,
                         .playerPower = mine,
                         .opponentPower = theirs});
  view->UpdateHistory();
  turnNumber = 0;
  for (PlayerValues* side : SidesInOrder()) side->UpdateEffectsEndOfRound();
  co_await view->RoundEnd(CurrentArena(), mine > theirs);
  RoundEnded();
}

void GameMaster::RoundEnded() {
  if (gameOver) return;
  LogInfo("Round Ended");
  if (tutorialController) tutorialController->RoundEnded(roundNumber);
  gameDataTracker.RoundPlayed(boostedAlbum);
  for (PlayerValues* side : SidesInOrder()) side->roundScore = 0;

  const bool won = HasWonMatch(myPlayerValues);
  const bool isMatchOver = won || HasWonMatch(opponentPlayerValues);
  if (isMultiplayerGame) Start(multiplayerController->ValidateRound(roundNumber, isMatchOver, won));
  if (isMatchOver && !isMultiplayerGame) GameOver(won, WinCondition::STANDARD);
  if (isMatchOver || gameOver) return;
  roundNumber++;
  Start(StartRound());
}
