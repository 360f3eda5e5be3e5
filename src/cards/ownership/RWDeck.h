#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Records.h"

struct RWCardModel;

// A player's deck: its cards in the order of their slots, and what it is dressed in.
struct RWDeck {
  std::string image;  // the oldest form of the sleeve
  std::string name;
  std::vector<int> cards;  // card model ids; 0 is an empty slot
  std::string key;         // the node's own; empty until the deck is first written
  int64_t lastPlayed = 0;  // epoch milliseconds
  // Decks from before the catalogue of cosmetics have the first three, all others the last.
  std::string deck_sleeve, card_back, card_back_game;
  std::string deck_sleeve_v2, card_back_v2, card_back_game_v2;
  Json created;  // epoch seconds

  // Of every deck that can be played.
  static int DeckSize();
  // A deck that somebody else made: cut to size, without repeated and unknown cards.
  static RWDeck CopyOf(std::string name, const std::vector<int>& cards);

  // By slot; null for an empty one and for a card that the catalogue lacks.
  std::vector<std::shared_ptr<const RWCardModel>> DeckCardModels() const;
  std::vector<std::string> DeckCodes() const;  // what a match is played with
  float GetStrength() const;

  bool AllCardsOwned() const;
  bool DeckIsComplete() const;  // may be played: full, named and owned
  int64_t CreatedAt() const { return created.is_number() ? created.get<int64_t>() : 0; }

  // What it wears; the standard when it says nothing.
  std::string Sleeve() const;
  std::string CardBack() const;
  std::string GameCardBack() const;

  template <class V>
  void Members(V&& v) {
    v("image", image);
    v("name", name);
    v("cards", cards);
    v("key", key);
    v("lastPlayed", lastPlayed);
    v("deck_sleeve", deck_sleeve);
    v("card_back", card_back);
    v("card_back_game", card_back_game);
    v("deck_sleeve_v2", deck_sleeve_v2);
    v("card_back_v2", card_back_v2);
    v("card_back_game_v2", card_back_game_v2);
    v("created", created);
  }
};

// Where the pictures of cosmetics are, for ImageManager. The quality is 'r' (regular) or 'q' (a quarter).
namespace DeckCosmetics {
inline constexpr const char* standardSleeve = "StandardDeckImage";
inline constexpr const char* classicCardBack = "Classic_CardBack";

std::string SleevePicture(const std::string& key, char quality = 'r');
std::string CardBackPicture(const std::string& key);
std::string GameCardBackPicture(const std::string& cardBackKey, char quality = 'r');
}  // namespace DeckCosmetics
