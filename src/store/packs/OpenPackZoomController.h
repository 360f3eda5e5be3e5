#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Tween.h"
#include "store/packs/PackRequests.h"

class CardManagerView;
class CurrencyCardManager;
class Image;
class PackTutorialBanner;
class StarBurst;

// One thing out of a pack on its way to the player. A card arrives face down, in the light of its rarity, and
// waits to be turned.
class OpenPackZoomController : public Component {
 public:
  static constexpr double flySeconds = 0.4, leaveSeconds = 0.18;

  OpenPackCardModel row;
  CardModel cardModel;  // null for a currency

  // Draws its face where nobody sees it, so that it is there when it is needed.
  void Compose(Object& backstage);
  bool Composed() const;
  void ZoomIn(double delay);
  void TurnOver();
  void Leave();
  // Of a card's rarity; nothing for common ones and currencies.
  std::optional<Color> Light() const;
  bool FaceDown() const { return cardModel && !turned; }
  // A tap while it comes or turns was one too many: it would skip what the player hasn't seen.
  bool HeedsTaps() const;

  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> card;
  Ref<CurrencyCardManager> currency;
  Ref<Object> coverSide, cover, currencySide;
  Ref<Image> glow;
  Ref<PackTutorialBanner> tutorialBanner;
  Ref<StarBurst> light;
  Tween straightening, trembling;
  bool turned = false;
  double heedsFrom = 0;  // game time

  Object& Face() const;
  void FlyIn();
  void Shine();
};
