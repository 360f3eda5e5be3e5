// From the start of a turn to the moment when both players have placed their cards.
#include "battle/engine/match/GameMaster.h"
#include "engine/data/Log.h"

void GameMaster::DrawCards() {
  if (gameOver) return;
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

Routine GameMaster::DrawOpponentCards() {
  PlayerValues& opponent = opponentPlayerValues;
  if (!isMultiplayerGame) {
    opponentDrawnCards = true;
    opponent.DrawCards(numberOfOpponentHandSlots - static_cast<int>(opponent.CardsInHand().size()));
    co_return;
  }
  multiplayerController->CheckOpponentDrawDataForTurn(roundNumber, turnNumber);
  const auto hasDrawn = [this, &opponent] {
    const auto& deck = opponentData->deck;
    const auto cards = static_cast<int>(deck.size() - std::ranges::count(deck, ""));
    const auto drawn = static_cast<int>(opponent.CardsNotInDeck().size());
    return opponentDrawnCards && drawn >= std::min(numberOfOpponentHandSlots, cards);
  };
  if (!hasDrawn()) co_await Until(hasDrawn);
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
  constexpr int withoutCap = 9999;
  const int cap = energyCap < 0 ? withoutCap : energyCap;
  if (cap == 0) return;
  for (PlayerValues* side : SidesInOrder()) {
    if (side->CurrentEnergy() <= cap) continue;
    side->energyStartOfTurn = cap;
    view->PlayCapEffect(*side, cap, false);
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
  turnTimedOut = false;
  currentRoundTimestamp.reset();
  CheckTurnTimer();
  if (isMultiplayerGame) multiplayerController->CheckOpponentTurnDataForTurn(roundNumber, turnNumber);
  if (tutorialController) tutorialController->StartOfTurn(roundNumber, turnNumber);
  view->InteractionStarted();
  view->UpdateManaBar();
  if (!isMultiplayerGame) Start(PlayBotTurn());
}

// A player's time begins when both are ready for the turn.
void GameMaster::CheckTurnTimer() {
  if (!IsPlacingCards() || !opponentReadyToStartTurn || turnDuration <= 0) return;
  const int64_t now = clock.UtcNow();
  if (!currentRoundTimestamp) currentRoundTimestamp = now + turnDuration * 1000;
  turnTimer = static_cast<double>(std::max<int64_t>(*currentRoundTimestamp - now, 0)) / 1000;
  if (now < *currentRoundTimestamp || takenTurn) return;
  turnTimedOut = true;
  PlayCards();
}

bool GameMaster::IsCardPlayable(const GameCard& card) const {
  return card.position == CardPosition::IN_HAND && !card.IsLocked() &&
         myPlayerValues.CurrentEnergy() >= card.GetCurrentEnergy();
}

bool GameMaster::PlaceCard(GameCard& card, CardInPlaySlot slot) {
  const bool isInPlay = card.position == CardPosition::IN_PLAY;
  if (!DragEnabled() || (!isInPlay && !IsCardPlayable(card))) return false;
  myPlayerValues.MoveCard(card, CardPosition::IN_PLAY, slot, true);
  PlayCardsUpdated();
  return true;
}

void GameMaster::TakeBackCard(GameCard& card) {
  if (!DragEnabled()) return;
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
  if (opponentTurnComplete) EndPlayPhase();
}

// Cards move only while they are drawn or placed. What comes at another time the link brings again when a
// turn starts and when placing begins.
void GameMaster::OpponentCardsUpdatedFromNetwork(const CardPositionCodes& newOpponentCards,
                                                 bool turnComplete) {
  const bool cardsMove = IsOneOf(gameState, GameState::DRAWING_CARDS, GameState::PLAYING_CARDS);
  if (opponentTurnComplete || !cardsMove) return;
  UpdatePlayerGameCards(opponentPlayerValues, AcceptablePlacement(newOpponentCards));
  opponentTurnComplete = turnComplete && IsPlacingCards();
  if (opponentTurnComplete && takenTurn) EndPlayPhase();
}

// What another device sends is taken only as far as the rules allow it: known places, one card a slot, cards
// of the deck that the opponent announced.
CardPositionCodes GameMaster::AcceptablePlacement(const CardPositionCodes& cards) const {
  const auto& deck = opponentData->deck;
  constexpr int inHand = 2;
  CardPositionCodes accepted;
  std::array<bool, 3> slotTaken{};
  for (const auto& [code, place] : cards) {
    const bool isInPlay = place >= 10 && place < 13;
    const bool isKnown = isInPlay || (place >= 0 && place <= inHand);
    const bool isFree = !isInPlay || !std::exchange(slotTaken[place - 10], true);
    const bool isOwned = !isMultiplayerGame || std::ranges::find(deck, code) != deck.end();
    if (isKnown && isFree && isOwned) {
      // An opponent who is ahead and places cards already still holds them here.
      accepted[code] = IsPlacingCards() ? place : std::min(place, inHand);
    } else if (multiplayerController) {
      multiplayerController->WriteParsingErrorToFirebase("opponent",
                                                         fmt::format("card {} at {}", code, place));
    }
  }
  return accepted;
}

void GameMaster::UpdatePlayerGameCards(PlayerValues& side, const CardPositionCodes& newCards) {
  GameCards drawn;
  for (const auto& [code, place] : newCards) {
    GameCard* card = side.FindCard(code);
    if (!card) {
      const auto model = catalogue->GetCardModelWithCode(code);
      if (!model) continue;
      card = &side.CreateGameCard(model);
      card->ApplyArenaBoost(CurrentArena());
    }
    const bool isInPlay = place >= 10;
    const CardPosition position =
        isInPlay ? CardPosition::IN_PLAY : static_cast<CardPosition>(std::max(place, 1));
    if (card->position == CardPosition::IN_DECK && position != CardPosition::IN_DECK) {
      drawn.push_back(card);
      std::erase(side.deckList, code);
    }
    side.MoveCard(*card, position, static_cast<CardInPlaySlot>(isInPlay ? place - 10 : -1), false);
  }
  if (!drawn.empty()) side.newlyDrawnCards = drawn;
}

Routine GameMaster::PlayBotTurn() {
  const auto plays = aiOpponent.CardModelsToPlayForTurn();
  co_await Seconds(random.Between(1, tutorialController ? 3 : 5));
  if (plays.empty()) OpponentCardsUpdatedFromNetwork({}, true);
  CardPositionCodes placed;
  for (const auto& play : plays) {
    co_await Seconds(random.Between(0.5, 1.25));
    placed[play.first->cardModel->code] = 10 + play.second;
    OpponentCardsUpdatedFromNetwork(placed, &play == &plays.back());
  }
}

void GameMaster::EndPlayPhase() {
  if (gameOver) return;
  if (tutorialController) tutorialController->CardsResolving(roundNumber, turnNumber);
  gameState = GameState::RESOLVING_CARDS;
  opponentReadyToStartTurn = false;
  playerIsReady = false;
  for (const GameCard* card : myPlayerValues.CardsInPlay()) gameDataTracker.UpdateCardPlayedForQuests(*card);
  Start(ResolveCardsInPlay());
}
