#pragma once
#include "cards/model/CardRarity.h"
#include "engine/core/Tween.h"
#include "engine/ui/Graphic.h"

// Light that wanders over a card's picture as the card turns, and the foil that a rare one is printed on.
class CardFoil : public Graphic {
 public:
  void Show(CardRarityTier tier);
  bool glints = false;  // now and then the light wanders while the card rests

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override;
  void Draw(DrawContext& context) override;

 private:
  CardRarityTier tier = CardRarityTier::COMMON;
  float glint = 0;  // moves the light along
  Timer next;
  Tween wandering;

  TexturePtr moving;  // the foil as last drawn while the light wandered
  float movingLight = 0;

  TexturePtr PictureAt(float light);
};
