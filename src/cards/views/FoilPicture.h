#pragma once
#include "cards/model/CardRarity.h"
#include "engine/draw/Texture.h"

// The light on a card's foil, as a picture to be added to what lies below.
struct FoilPicture {
  // `light` is where the wandering light is: 0 for a card that faces the player, 1 beyond its lower right.
  static TexturePtr Paint(CardRarityTier tier, float light, int width);
  // That of cards at rest, which all of a rarity share. Null when there is none.
  static TexturePtr Resting(CardRarityTier tier);
  static bool HasPattern(CardRarityTier tier);  // common cards only shine while they turn
};
