#include "cards/lists/ChoosingCardCell.h"

#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"

void ChoosingCardCell::Bind(Binder& bind) {
  CardManagerRowCellView::Bind(bind);
  bind("addRemoveCardsPanel", addRemoveCardsPanel)("countLabel", countLabel);
  bind("cardPopup", cardPopup)("cardPopupText", cardPopupText)("protectedCardPopup", protectedCardPopup);
  bind.Action("PlusButtonPressed", std::function([this](Object&) { PlusButtonPressed(); }));
  bind.Action("MinusButtonPressed", std::function([this](Object&) {
                ClosePopups();
                MinusButtonPressed();
              }));
  bind.Action("ReleaseCardButtonPressed", std::function([this](Object&) {
                ClosePopups();
                ReleaseCardButtonPressed();
              }));
}

void ChoosingCardCell::SetData(const CardModel& card) {
  if (card != cardManager->cardModel) ClosePopups();
  CardManagerRowCellView::SetData(card);
  if (!card) return;
  const int chosen = Chosen();
  addRemoveCardsPanel->SetActive(chosen > 0);
  countLabel->SetText(std::to_string(chosen));
}

void ChoosingCardCell::CardPressed() {
  if (!IsKeptBack()) return PlusButtonPressed();
  protectedCardPopup->ActiveSelf() ? ClosePopups() : ShowPopup(*protectedCardPopup);
}

void ChoosingCardCell::Explain(const std::string& why) {
  cardPopupText->SetText(why);
  ShowPopup(*cardPopup);
  explained = After(2.5, [this] { cardPopup->SetActive(false); });
}

void ChoosingCardCell::ShowPopup(Object& popup) {
  if (auto* list = object().GetInParent<ListView>()) ClosePopupsIn(*list);
  popup.SetActive(true);
}

void ChoosingCardCell::ClosePopups() {
  cardPopup->SetActive(false);
  protectedCardPopup->SetActive(false);
}

void ChoosingCardCell::ClosePopupsIn(const ListView& list) {
  for (CellView* row : list.ActiveCells())
    for (auto* card : row->object().GetAllInChildren<ChoosingCardCell>()) card->ClosePopups();
}
