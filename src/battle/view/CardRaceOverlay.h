#pragma once
#include "cards/views/CardOverlay.h"
#include "engine/ui/Panel.h"

// A card's numbers with light around its edge, in the colour of who plays it:
// <Template src="Cards/SmallCardView" overlay="CardRaceOverlay"/>.
class CardRaceOverlay : public CardOverlay {
 public:
  void ShowSide(bool isOpponentCard);
  void Awake() override;

 private:
  Ref<Panel> edgeGlow;
};
