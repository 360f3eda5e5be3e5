#pragma once
#include "app/Localised.h"
#include "cards/ownership/RWDeck.h"

// A deck's name as the player reads it. The first deck has none of its own until the player gives it one: it
// is kept under a key, and shown in the player's language.
namespace DeckName {
inline constexpr const char* ofFirst = "Starter Deck";

inline std::string Of(const RWDeck& deck) {
  return deck.name == ofFirst ? Localised::Of(ofFirst) : deck.name;
}
}  // namespace DeckName
