#include "battle/view/CardTable.h"

#include "app/Localised.h"
#include "battle/view/BattlePace.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<CardTable> registered;
}

void CardTable::Play(GameMaster& match, SideView& player, SideView& opponent) {
  gameMaster = &match;
  playerSide = player;
  opponentSide = opponent;
}

GameCardManagerView* CardTable::ViewOf(const GameCard& card) const {
  const auto found = views.find(&card);
  return found == views.end() ? nullptr : found->second.Get();
}

GameCardManagerView& CardTable::Deal(GameCard& card) {
  auto& view = Templates::Create<GameCardManagerView>("Battle/GameCard", object());
  view.object().name = card.cardModel->code;
  view.object().Add<Draggable>();
  view.PutOn(*SideOf(card).deckPlace);
  view.Show(card);
  views[&card] = view;
  return view;
}

void CardTable::PutAway(GameCard& card) {
  GameCardManagerView* view = ViewOf(card);
  views.erase(&card);
  if (!view) return;
  view->gameCard = nullptr;
  view->HideActiveOverlay();
  view->FlyTo(*SideOf(card).deckPlace, BattlePace::toDeck).OnComplete([view = Ref(*view)] {
    view->object().Destroy();
  });
}

void CardTable::CardMoved(GameCard& card) {
  if (card.position == CardPosition::IN_DECK || card.position == CardPosition::NONE) return PutAway(card);
  GameCardManagerView* view = ViewOf(card);
  const bool isNew = !view;
  if (isNew) {
    view = &Deal(card);
    Sounds::Play("Card Draw", 0.5f);
  }
  if (!view->object().Get<Draggable>()->dragBegan)
    view->FlyTo(SideOf(card).PlaceOf(card), isNew ? BattlePace::toHand : BattlePace::toTable);
}

// After the screen has turned or changed its size.
void CardTable::PutInPlace() {
  for (auto& [card, view] : views)
    if (view && !view->object().Get<Draggable>()->dragBegan) view->PutOn(SideOf(*card).PlaceOf(*card));
}

void CardTable::ShowPlayableCards() {
  const bool placing = DragEnabled();
  for (const GameCard* card : gameMaster->myPlayerValues.CardsInHand())
    if (GameCardManagerView* view = ViewOf(*card)) view->SetBlackoutFilter(placing && !CanPlay(*card));
}

void CardTable::DropAll() {
  for (auto& [card, view] : views)
    if (view) view->object().Get<Draggable>()->EndDrag();
}

// --- The finger ---

float CardTable::TableScale(const GameCardManagerView& view) const {
  return playerSide->playSlots.front()->rect.WorldRect().width / view.object().rect.Width();
}

// A slot takes a card that comes near, not only one exactly above it.
CardInPlaySlot CardTable::SlotAt(Vec2 finger) const {
  constexpr float reach = 14;
  for (size_t slot = 0; slot < playerSide->playSlots.size(); slot++)
    if (playerSide->playSlots[slot]->rect.WorldRect().Grown(reach).Contains(finger))
      return static_cast<CardInPlaySlot>(slot);
  return CardInPlaySlot::NONE;
}

bool CardTable::IsFreeFor(CardInPlaySlot slot, const GameCard& card) const {
  return std::ranges::none_of(gameMaster->myPlayerValues.CardsInPlay(), [&](const GameCard* other) {
    return other != &card && other->inPlaySlot == slot;
  });
}

bool CardTable::CanPlay(const GameCard& card) const {
  return card.position == CardPosition::IN_PLAY || gameMaster->IsCardPlayable(card);
}

void CardTable::DragChanged(const GameCardManagerView& view, Vec2 finger) {
  const CardInPlaySlot over = SlotAt(finger);
  const bool playable = CanPlay(*view.gameCard);
  for (size_t i = 0; i < playerSide->playSlots.size(); i++) {
    const auto slot = static_cast<CardInPlaySlot>(i);
    const Object& place = *playerSide->playSlots[i];
    const bool takes = playable && IsFreeFor(slot, *view.gameCard);
    place.Child("welcome")->SetActive(takes);
    place.Child("target")->SetActive(takes && slot == over);
    place.Child("refusal")->SetActive(!playable && slot == over);
  }
}

void CardTable::DragEnded() {
  for (const auto& place : playerSide->playSlots)
    for (const char* sign : {"welcome", "target", "refusal"}) place->Child(sign)->SetActive(false);
}

void CardTable::MakeRoom(const GameCardManagerView& view, Vec2 finger) {
  const CardInPlaySlot slot = SlotAt(finger);
  if (slot == CardInPlaySlot::NONE) return;
  const Rect place = playerSide->playSlots[static_cast<size_t>(slot)]->rect.WorldRect();
  DropZone(*gameMaster).CardHovered(*view.gameCard, slot, finger.x >= place.Center().x);
  DragChanged(view, finger);
}

void CardTable::Drop(GameCardManagerView& view, Vec2 finger) {
  GameCard& card = *view.gameCard;
  const DropZone::Drop drop = DropZone(*gameMaster).EndDrag(card, SlotAt(finger));
  Tween landing = view.FlyTo(SideOf(card).PlaceOf(card), BattlePace::settle);
  if (drop == DropZone::Drop::Placed) {
    Sounds::Play("Card Place");
    landing.OnComplete([view = Ref(view)] { Punch(view->object(), Property::Scale, -0.06f, 0.25, 4); });
  } else if (drop == DropZone::Drop::Locked || drop == DropZone::Drop::NotEnoughEnergy) {
    Sounds::Play("Error");
    refused(Localised::Of(drop == DropZone::Drop::Locked ? "LOCKED!" : "NOT ENOUGH ENERGY!"));
  }
}

// The drag was interrupted: the card goes back to where it was.
void CardTable::ReturnCard(GameCardManagerView& view) {
  view.FlyTo(SideOf(*view.gameCard).PlaceOf(*view.gameCard), BattlePace::settle);
}
