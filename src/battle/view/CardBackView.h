#pragma once
#include "battle/engine/rules/GameCard.h"
#include "ui/images/TarvoRawImage.h"

// The back of a card of the match: what its player's deck wears, or else the album's own. Both have its icon.
class CardBackView : public Component {
 public:
  void Show(const GameCard& card);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> cardBackImage;
  Ref<Image> cardBackAlbumImage;
};
