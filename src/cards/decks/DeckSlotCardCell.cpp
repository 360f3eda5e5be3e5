#include "cards/decks/DeckSlotCardCell.h"

#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/widgets/Carry.h"
#include "ui/widgets/CarryTarget.h"

namespace {
Registered<DeckSlotCardCell> registered;
}

void DeckSlotCardCell::Bind(Binder& bind) {
  bind("cardManager", cardManager)("container", container)("selectedBorder", selectedBorder);
  bind.Action("CardSlotPressed", &DeckSlotCardCell::CardSlotPressed);
}

void DeckSlotCardCell::SetInEditMode(bool editing) {
  container->allowed = [editing] { return editing; };
  auto& target = object().GetOrAdd<CarryTarget>();
  target.takes = [editing](const Carry&) { return editing; };
  target.dropped.Add(this, &DeckSlotCardCell::Dropped);
  container->released.Add(this, [this] {
    if (container->IsOver(object())) pressed(index);  // held without being carried anywhere
  });
}

void DeckSlotCardCell::SetData(const CardModel& card, bool selected) {
  selectedBorder->SetActive(selected);
  container->object().SetActive(card != nullptr);
  if (card) cardManager->LoadCardModel(card);
}

void DeckSlotCardCell::Dropped(Carry& thing) {
  const auto* view = thing.object().GetInChildren<CardManagerView>();
  if (view && view->cardModel) dropped(index, view->cardModel);
}
