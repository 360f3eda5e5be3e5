#pragma once

enum class CardRarityTier : int {
  COMMON = 0,
  RARE = 1,
  EPIC = 2,
  LEGENDARY = 3,
  FUSION = 4,
  ULTRAFUSION = 5,
  MYTHIC = 6,
  WORLD = 7,
  FABLED = 8,
};

// The tier of each raw rarity value that the backend sends: one table for all cards, set by start-up before
// the first card is read. Without it a raw value is taken as the tier.
struct CardRaritySO {
  static inline std::vector<CardRarityTier> tiersList;

  static CardRarityTier TierOf(int rawRarity) {
    if (tiersList.empty()) return static_cast<CardRarityTier>(rawRarity);
    const bool known = rawRarity >= 0 && rawRarity < static_cast<int>(tiersList.size());
    return known ? tiersList[rawRarity] : CardRarityTier::COMMON;
  }
};
