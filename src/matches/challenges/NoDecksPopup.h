#pragma once

// Tells a player who wants a battle that there is no deck to play it with, and leads to the decks.
struct NoDecksPopup {
  static void Open();
};
