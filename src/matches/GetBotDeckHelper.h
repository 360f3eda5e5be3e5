#pragma once
#include "battle/engine/records/BotRequestResponse.h"
#include "engine/core/Answer.h"

struct RWDeck;

// Chooses the deck that a bot plays: easy ones that the operator has made for a player's first matches, then
// that of another player, or one about as strong as the player's own.
class GetBotDeckHelper {
 public:
  using Deck = std::vector<std::string>;  // card codes; empty when there is none

  // Answers once.
  static Answer<Deck> LoadBotDecks(const BotRequestResponse& bot, const RWDeck& playersDeck);

 private:
  static Deck GetBotDeck(const BotRequestResponse& bot, const RWDeck& playersDeck);
  static Deck GenerateBotDeck(const RWDeck& playersDeck);
};
