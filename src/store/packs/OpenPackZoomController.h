#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Tween.h"
#include "store/packs/PackRequests.h"

class CardManagerView;
class CurrencyCardManager;
class StarBurst;

// One thing out of a pack on its way to the player. A card arrives face down, in the light of its rarity, and
// waits to be turned.
class OpenPackZoomController : public Component {
 public:
  OpenPackCardModel row;
  CardModel cardModel;  // null for a currency

  void Compose();  // draws it, before it is needed
  void ZoomIn();
  void TurnOver();
  void Leave();
  // Of a card's rarity; nothing for common ones and currencies.
  std::optional<Color> Light() const;
  bool FaceDown() const { return cardModel && !turned; }

  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> card;
  Ref<CurrencyCardManager> currency;
  Ref<Object> cover;
  Ref<StarBurst> light;
  Tween trembling;
  bool turned = false;
};
