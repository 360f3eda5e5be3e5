#include "store/shop/PackFan.h"

#include "cards/db/DatabaseManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "store/products/RWProduct.h"
#include "store/shop/ProductImage.h"

namespace {

Registered<PackFan> registered;

CardModel AnyOf(CardList cards, CardRarityTier tier) {
  std::erase_if(cards, [tier](const CardModel& card) {
    return card->rarityTier() != tier || card->acquireType != "normal";
  });
  return cards.empty() ? nullptr : Chance().Pick(cards);
}

}  // namespace

void PackFan::Bind(Binder& bind) {
  bind("leftCard", leftCard)("middleCard", middleCard)("rightCard", rightCard)("packImage", packImage);
}

void PackFan::Awake() {
  size_t place = 0;
  for (const auto& view : {leftCard, rightCard, middleCard})
    places[place++] = {view->object().rect.AnchoredPosition(), view->object().rect.Angle()};
}

void PackFan::Show(const RWProduct& pack) {
  packImage->Show(pack);
  const CardList cards = pack.contents.album.empty()
                             ? DatabaseManager::GetAllCards()
                             : DatabaseManager::GetAllCardsInAlbum(pack.contents.album);
  FanOut({AnyOf(cards, CardRarityTier::COMMON), AnyOf(cards, CardRarityTier::RARE),
          AnyOf(cards, CardRarityTier::LEGENDARY)});
}

void PackFan::Show(const std::string& picture, const Cards& cards) {
  StoreImage::Show(*packImage->object().GetInChildren<Image>(), picture);
  FanOut(cards);
}

Rect PackFan::PackPlace() const { return packImage->object().rect.WorldRect(); }

// From behind the pack to where the layout has them.
void PackFan::FanOut(const Cards& cards) {
  double delay = 0.15;
  size_t place = 0;
  for (const auto& view : {leftCard, rightCard, middleCard}) {
    const CardModel& card = cards[place];
    const auto& [position, angle] = places[place++];
    view->object().SetActive(card != nullptr);
    if (!card) continue;
    view->LoadCardModel(card);
    KillTweens(view->object());
    view->object().rect.SetAnchoredPosition({0, -100});
    view->object().rect.SetAngle(0);
    TweenTo(view->object(), Property::AnchoredX, position.x, 0.35).Ease(Easing::OutBack).Delay(delay);
    TweenTo(view->object(), Property::AnchoredY, position.y, 0.35).Ease(Easing::OutBack).Delay(delay);
    TweenTo(view->object(), Property::Rotation, angle, 0.35).Delay(delay);
    delay += 0.06;
  }
}
