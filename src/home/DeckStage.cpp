#include "home/DeckStage.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/decks/DeckName.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Text.h"

namespace {
Registered<DeckStage> registered;
constexpr double patience = 3;  // seconds for which the screen before stays rather than an empty stage
}  // namespace

void DeckStage::Bind(Binder& bind) {
  bind("leftCard", leftCard)("middleCard", middleCard)("rightCard", rightCard);
  bind("left", left)("middle", middle)("right", right)("deckLabel", deckLabel)("deck", deck);
}

void DeckStage::Awake() {
  Every(10, 10, [this] { Breathe(); });
  const auto showAnew = [this] { shown = {0}; };
  LocalisationManager::Get().languageChanged.Add(this, showAnew);
  if (const auto owned = CardSummaryManager::Instance()) owned->changed.Add(this, showAnew);
}

// The decks come after the player, and change on other screens.
void DeckStage::Update() {
  const Customer* player = Customer::Instance();
  if (shown.empty()) world().Get<SceneChange>().StillWaiting(patience);
  if (player && !player->deck && !world().Get<SceneChange>().Covers()) {  // nor will one come
    deck->opacity = 1;
    for (const auto& card : {leftCard, middleCard, rightCard}) card->object().SetActive(false);
    deckLabel->SetText(Localised::Of("Build a deck"));
  }
  if (!player || !player->deck || (player->deck->cards == shown && player->deck->name == shownName)) return;
  const bool isFirst = shown.empty();
  shown = player->deck->cards;
  shownName = player->deck->name;
  deckLabel->SetText(shownName.empty() ? Localised::Of("Decks") : DeckName::Of(*player->deck));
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
  if (isFirst) StartRoutine(ComeIn());
}

bool DeckStage::HasPictures() const {
  return std::ranges::all_of(std::array{leftCard, middleCard, rightCard}, [](const auto& card) {
    return !card->object().ActiveSelf() || card->frontFace->Settled();
  });
}

// All in one motion, with its pictures: the outer cards come out from behind the middle one.
Routine DeckStage::ComeIn() {
  auto& change = world().Get<SceneChange>();
  const std::array sides = {std::pair(left, left->rect.AnchoredPosition()),
                            std::pair(right, right->rect.AnchoredPosition())};
  for (const auto& [side, place] : sides) side->rect.SetAnchoredPosition({0, place.y});
  deck->opacity = 0.002f;  // not to be seen, but drawn: so it is whole when it comes
  co_await Until([this, &change] {
    if (HasPictures()) return true;
    change.StillWaiting(patience);
    return !change.Covers();
  });
  if (change.Covers()) {
    deck->opacity = 1;
  } else {
    co_await Until([this] { return HasPictures(); });
    co_await Seconds(0.3);
    deck->object().rect.SetScale(0.8f);
    TweenTo(deck, Property::Scale, 1, 0.4).Ease(Easing::OutBack);
    TweenTo(deck, Property::Opacity, 1, 0.2);
  }
  co_await Until([&change] { return !change.Covers(); });
  for (const auto& [side, place] : sides)
    TweenTo(side, Property::AnchoredX, place.x, 0.4).Ease(Easing::OutBack).Delay(0.15);
}

// Now and then: what moves all the time wears out the battery, and is no longer looked at.
void DeckStage::Breathe() {
  TweenTo(middle, Property::AnchoredY, 20, 0.9)
      .Relative()
      .Ease(Easing::InOutSine)
      .Loops(2, Loop::ThereAndBack);
}
