#pragma once
#include <string>

#include "cards/model/CardRarity.h"
#include "engine/core/Object.h"

class CardManagerView;
class Image;
class StarBurst;

// The light that a rare card brings along: a burst when it is revealed, and a glow that stays.
class RarityEffectController : public Component {
 public:
  // A card of a grid that appears card by card, row by row.
  struct RarityAnimationsData {
    int index = 0, rowIndex = 0;  // its place
    std::string acquireType;
    CardRarityTier rarityTier = CardRarityTier::COMMON;
    Ref<CardManagerView> cardManager;
    double RowDelay() const { return rowIndex < 3 ? rowIndex * 0.9 : 0; }
  };
  CardRarityTier setRarityTier = CardRarityTier::COMMON;  // of the last effect

  void ShowCardRarityFullEffect(CardRarityTier tier);
  void ShowCardRarityGlowEffect(CardRarityTier tier);
  void RestoreGlow() { ShowCardRarityGlowEffect(setRarityTier); }
  void ShowLimitedEffect(const std::string& albumKey);
  void DoBumpAndAllRarityAnimationAtIndex(const RarityAnimationsData& data);
  void DoBumpHighlightAnimation();

  void Bind(Binder& bind) override;

 private:
  Ref<Image> glow;
  Ref<StarBurst> burst, limitedStarburst;
  Timer appearing;
};
