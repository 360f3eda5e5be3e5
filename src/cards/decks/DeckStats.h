#pragma once
#include "cards/db/DatabaseManager.h"

// Numbers of one kind, such as the energy of all cards.
struct Spread {
  std::vector<int> values;  // ascending

  int Total() const;
  float Mean() const;
  int Mode() const;    // the most frequent, of several the smallest
  int Median() const;  // of two in the middle the upper
};

// What a deck is made of.
class DeckStats {
 public:
  explicit DeckStats(const CardList& deck);  // nulls are empty slots

  CardList cards;  // without the empty slots, in order
  Spread power, energy;

  // As the screens show them; "0" for an empty deck.
  std::string AverageEnergy() const;  // "3.4"
  std::string AveragePower() const;   // "41"
  std::string PowerPerEnergy() const;

  OrderedMap<std::string, int> Rarities() const;  // names of the tiers, all of them
  OrderedMap<std::string, int> Albums() const;    // codes, of those in the deck
  // The cards by album, and there by collection; both in the order of the deck.
  using ByCollection = OrderedMap<std::string, CardList>;
  OrderedMap<std::string, ByCollection> Breakdown() const;
  // How often abilities speak of an album or collection of the player's, by code: albums first, then most
  // often.
  std::vector<std::pair<std::string, int>> Synergy() const;

  static constexpr size_t handSize = 3;
  CardList CheapestHand() const;
  CardList MostExpensiveHand() const;
};
