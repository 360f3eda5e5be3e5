#pragma once

#include "engine/core/Answer.h"

class Customer;
struct PlayerData;

// A battle against the bot that counts for nothing.
class PracticeBattle {
 public:
  // Whoever has no deck that can be played gets one for now, of cards of their own if there are enough.
  static void ChooseDeck(Customer& player);
  // Fills the match's records: the player's deck against one of the same catalogue.
  static void Prepare();
  // One that suits the player, or without an answer in time one of the game's own. Null when the match that
  // it was for is no more.
  static Answer<std::shared_ptr<PlayerData>> FindBot();
  // Goes there, against a bot that suits the player. A league's rules are practised when its match is chosen.
  static void Begin();
};
