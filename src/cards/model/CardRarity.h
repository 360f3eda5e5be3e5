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

// The tier of each raw rarity value that the backend sends.
struct CardRaritySO {
  std::vector<CardRarityTier> tiersList;

  // The table that every card reads: set once by start-up, before the first card is read.
  static inline std::optional<CardRaritySO> shared;

  static CardRarityTier TierOf(int rawRarity) {
    if (!shared) return static_cast<CardRarityTier>(rawRarity);
    const auto& tiers = shared->tiersList;
    const bool known = rawRarity >= 0 && rawRarity < static_cast<int>(tiers.size());
    return known ? tiers[rawRarity] : CardRarityTier::COMMON;
  }
};
