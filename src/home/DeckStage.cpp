#include "home/DeckStage.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<DeckStage> registered;
}

void DeckStage::Bind(Binder& bind) {
  bind("leftCard", leftCard)("middleCard", middleCard)("rightCard", rightCard);
  bind("left", left)("middle", middle)("right", right)("deckLabel", deckLabel);
}

void DeckStage::Awake() {
  Every(10, 10, [this] { Breathe(); });
  LocalisationManager::Get().languageChanged.Add(this, [this] { shown = {0}; });  // the same cards once more
}

// The decks come after the player, and change on other screens.
void DeckStage::Update() {
  const Customer* player = Customer::Instance();
  if (!player || !player->deck || player->deck->cards == shown) return;
  const bool isFirst = shown.empty();
  shown = player->deck->cards;
  deckLabel->SetText(player->deck->name.empty() ? Localised::Of("Decks") : player->deck->name);
  std::vector<CardModel> cards = player->deck->DeckCardModels();
  const auto owned = CardSummaryManager::Instance();
  std::erase_if(cards, [&](const CardModel& card) { return !card || !owned->IsCardOwned(card->id); });
  std::ranges::stable_sort(cards, std::greater(),
                           [](const CardModel& card) { return std::pair(card->rarityTier(), card->power); });
  const std::array views = {middleCard, leftCard, rightCard};
  for (size_t i = 0; i < views.size(); ++i) {
    const bool exists = i < cards.size();
    views[i]->object().SetActive(exists);
    if (exists) views[i]->LoadCardModel(cards[i]);
  }
  if (isFirst) FanOut();
}

// The outer ones come out from behind the middle one.
void DeckStage::FanOut() {
  for (Object* side : {left.Get(), right.Get()}) {
    const float x = side->rect.AnchoredPosition().x;
    side->rect.SetAnchoredPosition({0, side->rect.AnchoredPosition().y});
    TweenTo(side, Property::AnchoredX, x, 0.4).Ease(Easing::OutBack).Delay(0.15);
  }
}

// Now and then: what moves all the time wears out the battery, and is no longer looked at.
void DeckStage::Breathe() {
  TweenTo(middle, Property::AnchoredY, 20, 0.9)
      .Relative()
      .Ease(Easing::InOutSine)
      .Loops(2, Loop::ThereAndBack);
}
