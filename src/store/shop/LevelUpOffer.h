#pragma once

// What is offered to a player who has reached a new rank, for a time only.
struct LevelUpOffer {
  static void Show();  // nothing, when there is none for the rank
};
