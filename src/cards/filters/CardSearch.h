#pragma once
#include "cards/db/DatabaseManager.h"

using TagNames = std::unordered_map<std::string, std::string>;  // a card's tag -> as the player reads it

// What a player has typed, word by word, as `SearchKey` has them.
std::vector<std::string> SearchWords(const std::string& typed);

// The cards in which a player's words are found, best first: by name, then by ability, tag and single words.
// Accents and letter case don't matter ("cafe" finds "Café"). Any thread may call it.
CardList SearchCards(const CardList& cards, const std::string& text, const TagNames& tagNames = {});
