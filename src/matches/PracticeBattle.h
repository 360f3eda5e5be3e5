#pragma once

// A battle against the bot that counts for nothing.
class PracticeBattle {
 public:
  // Fills the match's records: the player's cards against a deck of the same catalogue.
  static void Prepare();
  static void Begin();  // and goes there
};
