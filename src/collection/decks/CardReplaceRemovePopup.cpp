#include "collection/decks/CardReplaceRemovePopup.h"

#include "cards/views/CardManagerView.h"
#include "collection/viewer/TagsModal.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<CardReplaceRemovePopup> registered;
}

void CardReplaceRemovePopup::Bind(Binder& bind) {
  bind("cardManagerView", cardManagerView)("tags", tags);
  bind("addButton", addButton)("replaceButton", replaceButton)("removeButton", removeButton);
  bind.Action("AddButtonPressed", std::function([this](Object&) { Do(add); }));
  bind.Action("ReplaceButtonPressed", std::function([this](Object&) { Do(replace); }));
  bind.Action("RemoveButtonPressed", std::function([this](Object&) { Do(remove); }));
}

CardReplaceRemovePopup& CardReplaceRemovePopup::Open(const CardModel& card) {
  auto& popup =
      CanvasOverlay::Instance()->Open<CardReplaceRemovePopup>("DeckBuilding/CardReplaceRemovePopup");
  popup.cardManagerView->LoadCardModel(card);
  popup.tags->Initialise(card);
  return popup;
}

void CardReplaceRemovePopup::Opened() {
  addButton->SetActive(add != nullptr);
  replaceButton->SetActive(replace != nullptr);
  removeButton->SetActive(remove != nullptr);
}

void CardReplaceRemovePopup::Do(const std::function<void()>& action) {
  if (action) action();
  Close();
}
