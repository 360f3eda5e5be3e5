#include "store/shop/PackFan.h"

#include "cards/db/DatabaseManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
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

void PackFan::Show(const RWProduct& pack) {
  packImage->Show(pack);
  const CardList cards = pack.contents.album.empty()
                             ? DatabaseManager::GetAllCards()
                             : DatabaseManager::GetAllCardsInAlbum(pack.contents.album);
  double delay = 0.15;
  for (const auto& [view, tier] :
       {std::pair(leftCard, CardRarityTier::COMMON), std::pair(rightCard, CardRarityTier::RARE),
        std::pair(middleCard, CardRarityTier::LEGENDARY)}) {
    const CardModel card = AnyOf(cards, tier);
    view->object().SetActive(card != nullptr);
    if (!card) continue;
    view->LoadCardModel(card);
    // From behind the pack to where the layout has it.
    RectTransform& rect = view->object().rect;
    const Vec2 place = rect.AnchoredPosition();
    const float angle = rect.Angle();
    rect.SetAnchoredPosition({0, -100});
    rect.SetAngle(0);
    TweenTo(view->object(), Property::AnchoredX, place.x, 0.35).Ease(Easing::OutBack).Delay(delay);
    TweenTo(view->object(), Property::AnchoredY, place.y, 0.35).Ease(Easing::OutBack).Delay(delay);
    TweenTo(view->object(), Property::Rotation, angle, 0.35).Delay(delay);
    delay += 0.06;
  }
}
