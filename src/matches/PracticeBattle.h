#pragma once

// A battle against the bot that counts for nothing.
class PracticeBattle {
 public:
  // Fills the match's records: the player's deck, or cards of the player's as long as there is none, against
  // a deck of the same catalogue.
  static void Prepare();
  static void Begin();  // and goes there
};
