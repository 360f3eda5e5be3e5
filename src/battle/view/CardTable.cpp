#include "battle/view/CardTable.h"

#include "app/Localised.h"
#include "battle/view/BattlePace.h"
#include "battle/view/TableArea.h"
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
  hand = player.object().GetInChildren<HandResizer>();
  hand->resized.Add(this, &CardTable::HandResized);
}

GameCardManagerView* CardTable::ViewOf(const GameCard& card) const {
  const auto found = views.find(&card);
  return found == views.end() ? nullptr : found->second.Get();
}

GameCardManagerView& CardTable::Deal(GameCard& card) {
  auto& view = Templates::Create<GameCardManagerView>("Battle/GameCard", object());
  view.object().name = card.cardModel->code;
  view.object().Add<Draggable>();
  view.ComeFrom(*SideOf(card).deckPlace, SideOf(card).PlaceOf(card));
  view.Show(card);
  views[&card] = view;
  return view;
}

void CardTable::PutAway(GameCard& card) {
  GameCardManagerView* view = ViewOf(card);
  views.erase(&card);
  if (!view) return;
  view->LeaveTo(*SideOf(card).deckPlace, BattlePace::toDeck).OnComplete([view = Ref(*view)] {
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

// What the table is larger by, the small hand has left to it.
void CardTable::HandResized() {
  for (TableArea* area : object().Parent()->GetAllInChildren<TableArea>()) area->TakeRoom(hand->Freed());
  PutInPlace();
}

// While the turn resolves, the cards stay as the player has left them.
void CardTable::ShowPlayableCards() {
  if (!gameMaster->DragEnabled()) return;
  for (const GameCard* card : gameMaster->myPlayerValues.CardsInHand())
    if (GameCardManagerView* view = ViewOf(*card))
      view->SetBlackoutFilter(view->forceBlackout || !CanPlay(*card));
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
    if (playerSide->playSlots[slot]->ActiveSelf() &&
        playerSide->playSlots[slot]->rect.WorldRect().Grown(reach).Contains(finger))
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

std::string CardTable::ReasonAgainst(const GameCard& card) {
  return Localised::Of(card.IsLocked() ? "LOCKED!" : "NOT ENOUGH ENERGY!");
}

bool CardTable::EnlargesHand(const GameCard& card) {
  if (card.IsOpponents() || card.position != CardPosition::IN_HAND || hand->HandIsLarge()) return false;
  hand->TappedHand();
  return true;
}

void CardTable::Tap(const GameCard& card) {
  if (!EnlargesHand(card)) cardTapped(card);
}

bool CardTable::CanTake(const GameCard& card) const {
  return !card.IsOpponents() && gameMaster->DragEnabled();
}

// The numbers show what the turn would be with the card.
void CardTable::Preview(const GameCard* card) {
  if (card == std::exchange(previewed, card)) return;
  const PlayerValues& values = gameMaster->myPlayerValues;
  playerSide->UpdateManaBar(values);
  playerSide->UpdateTurnScore(values);
  if (card) playerSide->Preview(*card);
}

bool CardTable::DragChanged(const GameCardManagerView& view, Vec2 finger) {
  const CardInPlaySlot over = SlotAt(finger);
  const bool playable = CanPlay(*view.gameCard);
  const bool taken = playable && over != CardInPlaySlot::NONE && IsFreeFor(over, *view.gameCard);
  Preview(taken && view.gameCard->position == CardPosition::IN_HAND ? view.gameCard : nullptr);
  if (std::exchange(refusedAt, over) != over && over != CardInPlaySlot::NONE && !playable)
    refused(ReasonAgainst(*view.gameCard));
  for (size_t i = 0; i < playerSide->playSlots.size(); i++) {
    const auto slot = static_cast<CardInPlaySlot>(i);
    const Object& place = *playerSide->playSlots[i];
    const bool takes = playable && IsFreeFor(slot, *view.gameCard);
    place.Child("welcome")->SetActive(takes);
    place.Child("target")->SetActive(takes && slot == over);
    place.Child("refusal")->SetActive(!playable && slot == over);
  }
  return taken;
}

void CardTable::DragEnded() {
  Preview(nullptr);
  refusedAt = CardInPlaySlot::NONE;
  for (const auto& place : playerSide->playSlots)
    for (const char* sign : {"welcome", "target", "refusal"}) place->Child(sign)->SetActive(false);
}

void CardTable::MakeRoom(const GameCardManagerView& view, Vec2 finger) {
  const CardInPlaySlot slot = SlotAt(finger);
  if (slot == CardInPlaySlot::NONE || IsFreeFor(slot, *view.gameCard)) return;
  cardsMove();
  const Rect place = playerSide->playSlots[static_cast<size_t>(slot)]->rect.WorldRect();
  DropZone(*gameMaster).CardHovered(*view.gameCard, slot, finger.x >= place.Center().x);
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
    refused(ReasonAgainst(card));
  }
}

// The drag was interrupted: the card goes back to where it was.
void CardTable::ReturnCard(GameCardManagerView& view) {
  view.FlyTo(SideOf(*view.gameCard).PlaceOf(*view.gameCard), BattlePace::settle);
}
