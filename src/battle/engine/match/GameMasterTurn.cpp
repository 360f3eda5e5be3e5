// From the start of a turn to the moment when both players have placed their cards.
#include "battle/engine/match/GameMaster.h"
#include "engine/data/Log.h"

void GameMaster::DrawCards() {
  if (gameOver) return;
  if (isReplaying && !PlayedTurn()) EndReplay();
  view->UpdateManaBar();
  gameState = GameState::DRAWING_CARDS;
  takenTurn = false;
  const int cardsInHand = static_cast<int>(myPlayerValues.CardsInHand().size());
  myPlayerValues.DrawCards(dontDrawCards ? 0 : numberOfPlayerHandSlots - cardsInHand);
  Start(StartTurn());
}

Routine GameMaster::StartTurn() {
  opponentTurnComplete = false;
  turnTimer = turnTime;
  AddStartOfTurnEnergy();
  playerIsReady = true;
  opponentDrawnCards = false;
  UpdateCardOrder();
  opponentReadyToStartTurn = false;
  co_await Seconds(0.6);
  co_await DrawOpponentCards();
  for (PlayerValues* side : SidesInOrder()) side->UpdateBurns();
  co_await Tutorial(&GameTutorialController::DrawnCards);

  if (absoluteTurnNumber == 0) {
    gameState = GameState::GAME_START_ABILITIES;
    co_await ResolveGameRulesAbilities(AbilityTrigger::START_OF_GAME);
  }
  gameState = GameState::ON_DRAW_ABILITIES;
  co_await ResolveGameRulesAbilities(AbilityTrigger::START_OF_TURN);
  for (PlayerValues* side : SidesInOrder()) co_await side->CheckDrawnCardsAbilities();
  RespectEnergyFloor();
  RespectEnergyCaps();
  view->UpdateManaBar();
  view->UpdateTurnScores();

  gameHistory.push_back(
      {.eventType = GameEvent::EventType::IN_PROGRESS, .round = roundNumber, .turn = turnNumber});
  view->UpdateHistory();
  if (isMultiplayerGame) {
    multiplayerController->SetReadyToStartTurn(roundNumber, turnNumber);
  } else {
    opponentReadyToStartTurn = true;
  }
  StartInteractionForTurn();
}

void GameMaster::AddStartOfTurnEnergy() {
  if (absoluteTurnNumber == 0) return;
  for (PlayerValues* side : SidesInOrder()) {
    side->energyStartOfTurn += side->DeltaEnergyPerTurn();
    side->UpdateEffectsAfterEnergyGain();
  }
  view->UpdateManaBar();
}

void GameMaster::RespectEnergyFloor() {
  for (PlayerValues* side : SidesInOrder()) {
    if (side->CurrentEnergy() >= minimumEnergy) continue;
    side->energyStartOfTurn = minimumEnergy;
    view->PlayCapEffect(*side, minimumEnergy, true);
  }
}

void GameMaster::RespectEnergyCaps() {
  if (energyCap == 0) return;
  for (PlayerValues* side : SidesInOrder()) {
    if (side->CurrentEnergy() <= energyCap) continue;
    side->energyStartOfTurn = energyCap;
    view->PlayCapEffect(*side, energyCap, false);
  }
}

Routine GameMaster::ResolveGameRulesAbilities(AbilityTrigger trigger) {
  bool resolved = false;
  for (PlayerValues* side : SidesInOrder()) {
    resolved |= side->rulesAgent.EstablishAbilityTargets(trigger);
    side->rulesAgent.TriggerLinesAndAbilities();
  }
  if (resolved) co_await view->ShowArenaAbilities();
  view->UpdateLockStatusUI();
}

void GameMaster::StartInteractionForTurn() {
  if (gameOver || IsPlacingCards()) return;
  gameState = GameState::PLAYING_CARDS;
  gameDataTracker.turnStartTime = clock.UtcNow();
  currentRoundTimestamp.reset();
  if (isMultiplayerGame) multiplayerController->CheckOpponentTurnDataForTurn(roundNumber, turnNumber);
  if (isReplaying) return ReplayTurn();
  if (tutorialController) tutorialController->StartOfTurn(roundNumber, turnNumber);
  view->InteractionStarted();
  view->UpdateManaBar();
  PlaceCardsAgain();
  if (!isMultiplayerGame) Start(PlayBotTurn());
}

void GameMaster::CheckTurnTimer() {
  if (!IsPlacingCards() || turnDuration <= 0) return;
  const int64_t now = clock.UtcNow();
  if (!currentRoundTimestamp) BeginPlayersTime(now);
  if (!currentRoundTimestamp) return;
  turnTimer = static_cast<double>(std::max<int64_t>(*currentRoundTimestamp - now, 0)) / 1000;
  if (now < *currentRoundTimestamp || takenTurn) return;
  PlayCards();
}

// When both are ready for the turn, but not much later than both have drawn: from then on the operator
// counts, whoever never gets ready, is cut off or killed meanwhile.
void GameMaster::BeginPlayersTime(int64_t now) {
  constexpr int64_t longestDelay = 15'000;
  const auto drawn = [key = PlayerData::TurnKey(roundNumber, turnNumber)](PlayerData& side) {
    return side.turnData[key].drawn;
  };
  const int64_t latest =
      isMultiplayerGame ? std::max(drawn(*playerData), drawn(*opponentData)) + longestDelay : now;
  if (!opponentReadyToStartTurn && now < latest) return;
  opponentReadyToStartTurn = true;
  currentRoundTimestamp = std::min(now, latest) + turnDuration * 1000;
}

bool GameMaster::IsCardPlayable(const GameCard& card) const {
  return &card.side == &myPlayerValues && card.position == CardPosition::IN_HAND && !card.IsLocked() &&
         myPlayerValues.CurrentEnergy() >= card.GetCurrentEnergy();
}

bool GameMaster::PlaceCard(GameCard& card, CardInPlaySlot slot) {
  if (!DragEnabled() || !IsSlotFree(slot) || !(IsPlaced(card) || IsCardPlayable(card))) return false;
  const auto [position, oldSlot] = std::pair(card.position, card.inPlaySlot);
  const int energyBefore = myPlayerValues.CurrentEnergy();
  myPlayerValues.MoveCard(card, CardPosition::IN_PLAY, slot, true);
  const bool isPaid = myPlayerValues.CurrentEnergy() >= std::min(energyBefore, 0);
  if (!isPaid) {
    myPlayerValues.MoveCard(card, position, oldSlot, true);
    TakeBackUnaffordableCards();
  }
  PlayCardsUpdated();
  return isPaid;
}

bool GameMaster::IsPlaced(const GameCard& card) const {
  return &card.side == &myPlayerValues && card.position == CardPosition::IN_PLAY;
}

bool GameMaster::IsSlotFree(CardInPlaySlot slot) const {
  const GameCards played = myPlayerValues.CardsInPlay();
  return slot >= CardInPlaySlot::LEFT && slot <= CardInPlaySlot::RIGHT &&
         std::ranges::find(played, slot, &GameCard::inPlaySlot) == played.end();
}

bool GameMaster::SwapCards(GameCard& card, GameCard& other) {
  if (!DragEnabled() || !IsPlaced(card) || !IsPlaced(other)) return false;
  const auto [slot, otherSlot] = std::pair(card.inPlaySlot, other.inPlaySlot);
  myPlayerValues.MoveCard(card, CardPosition::IN_PLAY, otherSlot, true);
  myPlayerValues.MoveCard(other, CardPosition::IN_PLAY, slot, true);
  TakeBackUnaffordableCards();
  PlayCardsUpdated();
  return true;
}

void GameMaster::TakeBackCard(GameCard& card) {
  if (!DragEnabled() || !IsPlaced(card)) return;
  myPlayerValues.MoveCard(card, CardPosition::IN_HAND, CardInPlaySlot::NONE, true);
  TakeBackUnaffordableCards();
  PlayCardsUpdated();
}

// Without the energy that a card gave, or made others cheaper by, cards played with it can't stay either.
void GameMaster::TakeBackUnaffordableCards() {
  for (GameCard* card : myPlayerValues.CardsInPlay() | std::views::reverse)
    if (myPlayerValues.CurrentEnergy() < 0)
      myPlayerValues.MoveCard(*card, CardPosition::IN_HAND, CardInPlaySlot::NONE, true);
}

void GameMaster::PlayCardsUpdated() {
  if (tutorialController)
    tutorialController->CardsPlayed(roundNumber, turnNumber, myPlayerValues.CardsInPlay());
  view->UpdateManaBar();
  for (GameCard* card : myPlayerValues.CardsNotInDeck()) card->UpdateOverlay();
  view->UpdateTurnScores();
  UpdateCardOrder();
}

void GameMaster::UpdateCardOrder() {
  if (!isMultiplayerGame) return;
  multiplayerController->SetCardsForTurn(myPlayerValues.NetworkCardData(), takenTurn, roundNumber,
                                         turnNumber);
}

void GameMaster::PlayCards() {
  if (takenTurn || !IsPlacingCards()) return LogInfo("Trying to call Play Cards but already taken turn");
  view->InteractionEnded();
  takenTurn = true;
  gameDataTracker.turnEndTime = clock.UtcNow();
  UpdateCardOrder();
  if (opponentTurnComplete) return EndPlayPhase();
  if (!isMultiplayerGame) Start(WaitForBot());
}

Routine GameMaster::WaitForBot() {
  co_await Seconds(1);
  if (IsPlacingCards() && takenTurn) view->ShowWaiting("WAITING FOR OPPONENT");
}

Routine GameMaster::PlayBotTurn() {
  const auto plays = aiOpponent.CardModelsToPlayForTurn();
  co_await Seconds(random.Between(1, tutorialController ? 3 : 5));
  if (plays.empty()) OpponentCardsUpdatedFromNetwork({}, true);
  CardPositionCodes placed;
  for (const auto& play : plays) {
    co_await Seconds(random.Between(0.5, 1.25));
    placed[play.first->cardModel->code] = firstSlot + play.second;
    OpponentCardsUpdatedFromNetwork(placed, &play == &plays.back());
  }
}

void GameMaster::EndPlayPhase() {
  if (gameOver) return;
  if (tutorialController) tutorialController->CardsResolving(roundNumber, turnNumber);
  gameState = GameState::RESOLVING_CARDS;
  if (!isMultiplayerGame) view->ShowWaiting("");
  opponentReadyToStartTurn = false;
  playerIsReady = false;
  for (const GameCard* card : myPlayerValues.CardsInPlay()) gameDataTracker.UpdateCardPlayedForQuests(*card);
  Start(ResolveCardsInPlay());
}
