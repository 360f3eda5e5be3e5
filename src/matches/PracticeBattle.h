#pragma once

class Customer;

// A battle against the bot that counts for nothing.
class PracticeBattle {
 public:
  // Whoever has no deck that can be played gets one for now, of cards of their own if there are enough.
  static void ChooseDeck(Customer& player);
  // Fills the match's records: the player's deck against one of the same catalogue.
  static void Prepare();
  // Goes there, against a bot that suits the player. A league's rules are practised when its match is chosen.
  static void Begin();
};
