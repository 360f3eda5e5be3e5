#include "trading/builder/TradeCellView.h"

#include "cards/lists/DeckSelectedCardCell.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/effects/GrowFrom.h"

namespace {
Registered<TradeCellView> registered;
constexpr double appearAnimationTime = 0.3;
}  // namespace

void TradeCellView::Bind(Binder& bind) { bind("place", places); }

void TradeCellView::Start() {
  for (size_t i = 0; i < places.size(); ++i) {
    places[i]->index = static_cast<int>(i);
    places[i]->zoomView = zoomView;
    places[i]->pressed.Add(this, [this](int index) { pressed(index); });
  }
}

void TradeCellView::Show(const Slots& cards, bool animated) {
  for (size_t i = 0; i < places.size(); ++i) {
    if (cards[i] == shown[i] && animated) continue;
    shown[i] = cards[i];
    DeckSelectedCardCell& place = *places[i];
    Object& card = place.cardManager->object();
    KillTweens(card);
    card.rect.SetAnchoredPosition({});  // it may have been on its way
    if (cards[i] == 0 && animated) {
      TweenTo(card, Property::Scale, 0, appearAnimationTime).Ease(Easing::InBack).OnComplete([&place] {
        place.Show(nullptr);
      });
      continue;
    }
    place.Show(DatabaseManager::GetCardModel(cards[i]));
    card.rect.SetScale(animated ? 0 : 1);
    if (animated) TweenTo(card, Property::Scale, 1, appearAnimationTime).Ease(Easing::OutBack);
  }
}

void TradeCellView::FlyIn(size_t slot, const Rect& from) {
  Object& card = places[slot]->cardManager->object();
  KillTweens(card);
  card.rect.SetScale(1);
  auto& canvas = card.GetOrAdd<Canvas>();
  canvas.SetSorting(1);  // over the list, which lies over the places
  GrowFrom(card, from, appearAnimationTime).OnComplete([&canvas] { canvas.FollowTree(); });
}
