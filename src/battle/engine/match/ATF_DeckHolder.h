#pragma once

// What an automated test run fixes of a match: decks, their order, the arenas.
struct ATF_DeckHolder {
  std::optional<std::vector<std::string>> playerDeck;
  std::optional<std::vector<std::string>> opponentDeck;
  std::optional<std::vector<std::string>> arenaAlbumKeys;  // the last is played first
  bool wontShufflePlayerDeck = false;
};
