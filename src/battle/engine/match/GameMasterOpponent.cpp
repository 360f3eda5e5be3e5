// What the opponent does with the cards. In a live match that is told by another device, and believed only as
// far as the rules allow it: a card that can't be where it is said to be stays where it is.
#include <set>

#include "battle/engine/match/GameMaster.h"

Routine GameMaster::DrawOpponentCards() {
  PlayerValues& opponent = opponentPlayerValues;
  if (!isMultiplayerGame) {
    opponentDrawnCards = true;
    opponent.DrawCards(numberOfOpponentHandSlots - static_cast<int>(opponent.CardsInHand().size()));
    co_return;
  }
  multiplayerController->CheckOpponentDrawDataForTurn(roundNumber, turnNumber);
  const auto hasDrawn = [this, &opponent] {
    const auto cards = static_cast<int>(opponent.playerCards.size());
    const auto drawn = static_cast<int>(opponent.CardsNotInDeck().size());
    return opponentDrawnCards && drawn >= std::min(numberOfOpponentHandSlots, cards);
  };
  if (!hasDrawn()) co_await Until(hasDrawn);
}

// Cards move only while they are drawn or placed. What comes at another time the link brings again when a
// turn starts and when placing begins.
void GameMaster::OpponentCardsUpdatedFromNetwork(const CardPositionCodes& newOpponentCards,
                                                 bool turnComplete) {
  const bool cardsMove = IsOneOf(gameState, GameState::DRAWING_CARDS, GameState::PLAYING_CARDS);
  if (opponentTurnComplete || !cardsMove) return;
  if (isMultiplayerGame && opponentPlayerValues.playerCards.empty()) CreateOpponentCards(newOpponentCards);
  UpdatePlayerGameCards(opponentPlayerValues, AcceptablePlacement(newOpponentCards));
  opponentTurnComplete = turnComplete && IsPlacingCards();
  if (opponentTurnComplete && takenTurn) EndPlayPhase();
}

// The first message of a match lists the opponent's cards as they were shuffled: from then on both devices
// know the draw pile.
void GameMaster::CreateOpponentCards(const CardPositionCodes& cards) {
  const auto& deck = opponentData->deck;
  for (const auto& [code, place] : cards) {
    const bool isOwned = std::ranges::find(deck, code) != deck.end();
    const auto model = isOwned ? catalogue->GetCardModelWithCode(code) : nullptr;
    if (model) opponentPlayerValues.CreateGameCard(model).ApplyArenaBoost(CurrentArena());
  }
}

CardPositionCodes GameMaster::AcceptablePlacement(const CardPositionCodes& cards) {
  PlayerValues& opponent = opponentPlayerValues;
  const int room = numberOfOpponentHandSlots - static_cast<int>(opponent.CardsNotInDeck().size());
  std::set<std::string_view> drawable;
  if (gameState == GameState::DRAWING_CARDS)
    for (const std::string& code : opponent.deckList | std::views::take(std::max(room, 0)))
      drawable.insert(code);

  std::array<bool, 3> slotTaken{};
  const auto isAllowed = [&](const GameCard* card, int place) {
    if (!card || place < 0 || (place > inHand && place < firstSlot) || place > lastSlot) return false;
    const bool isInDeck = card->position == CardPosition::IN_DECK;
    if (place < inHand) return isInDeck;
    if (isInDeck && !drawable.contains(card->cardModel->code)) return false;
    if (place == inHand) return true;
    const bool wasLocked = card->position == CardPosition::IN_HAND && card->WasLockedBeforePlacing();
    return !wasLocked && !std::exchange(slotTaken[place - firstSlot], true);
  };

  CardPositionCodes accepted;
  for (const auto& [code, sent] : cards) {
    // An opponent who is ahead and places cards already still holds them here.
    const int place = IsPlacingCards() || sent > lastSlot ? sent : std::min(sent, inHand);
    if (isAllowed(opponent.FindCard(code), place)) {
      accepted[code] = place;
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
    GameCard& card = *side.FindCard(code);
    const bool isInPlay = place >= firstSlot;
    const CardPosition position =
        isInPlay ? CardPosition::IN_PLAY : static_cast<CardPosition>(std::max(place, 1));
    if (card.position == CardPosition::IN_DECK && position != CardPosition::IN_DECK) {
      drawn.push_back(&card);
      std::erase(side.deckList, code);
    }
    side.MoveCard(card, position, static_cast<CardInPlaySlot>(isInPlay ? place - firstSlot : -1), false);
  }
  if (!drawn.empty()) side.newlyDrawnCards = drawn;
}
