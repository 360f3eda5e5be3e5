#include "crafting/CraftingCardManagerRowCellView.h"

#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "crafting/CraftingBuildView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<CraftingCardManagerRowCellView> registered;

int UnlockedCopies(const CardModel& card) {
  const auto owned = CardSummaryManager::Instance();
  return owned ? owned->UnlockedCountForCardModel(card->id) : 0;
}

}  // namespace

void CraftingCardManagerRowCellView::Bind(Binder& bind) {
  CardManagerRowCellView::Bind(bind);
  bind("addRemoveCardsPanel", addRemoveCardsPanel)("countLabel", countLabel);
  bind("availableLabel", availableLabel)("cardPopup", cardPopup)("cardPopupText", cardPopupText);
  bind("protectedCardPopup", protectedCardPopup);
  bind.Action("PlusButtonPressed", &CraftingCardManagerRowCellView::PlusButtonPressed);
  bind.Action("MinusButtonPressed", &CraftingCardManagerRowCellView::MinusButtonPressed);
  bind.Action("ReleaseCardButtonPressed", &CraftingCardManagerRowCellView::ReleaseCardButtonPressed);
}

CraftingBuildView& CraftingCardManagerRowCellView::Builder() const {
  return static_cast<CraftingBuildView&>(*ccvc);
}

void CraftingCardManagerRowCellView::SetData(const CardModel& card) {
  if (card != cardManager->cardModel) ClosePopups();
  cardManager->isReleased = card && Builder().IsReleased(card->id);
  CardManagerRowCellView::SetData(card);
  if (!card) return;
  const int chosen = Builder().CountOfSameCardInList(card->id);
  availableLabel->SetText(Localised::Of("Available: <b>[NUMBER]</b>", UnlockedCopies(card)));
  addRemoveCardsPanel->SetActive(chosen > 0);
  countLabel->SetText(std::to_string(chosen));
}

void CraftingCardManagerRowCellView::CardPressed() {
  const CardModel& card = cardManager->cardModel;
  const auto owned = CardSummaryManager::Instance();
  const bool keptBack = owned && owned->IsCardProtected(card->id) && !Builder().IsReleased(card->id);
  if (!keptBack) return PlusButtonPressed();
  protectedCardPopup->ActiveSelf() ? ClosePopups() : ShowPopup(*protectedCardPopup);
}

void CraftingCardManagerRowCellView::PlusButtonPressed() {
  const CardModel card = cardManager->cardModel;
  if (Builder().CheckIfNineCardsAdded()) return;
  const int copies = UnlockedCopies(card);
  if (Builder().CountOfSameCardInList(card->id) < copies) return Builder().AddCardToCraftingCardsList(card);
  cardPopupText->SetText(Localised::Of(
      copies > 1 ? "Sorry, you only have [NUMBER] copies craft" : "Sorry, you only have [NUMBER] copy craft",
      copies));
  ShowPopup(*cardPopup);
}

void CraftingCardManagerRowCellView::MinusButtonPressed() {
  ClosePopups();
  Builder().RemoveCardFromCraftingCardsList(cardManager->cardModel->id);
}

void CraftingCardManagerRowCellView::ShowPopup(Object& popup) {
  Builder().CloseCardPopups();
  popup.SetActive(true);
}

void CraftingCardManagerRowCellView::ClosePopups() {
  cardPopup->SetActive(false);
  protectedCardPopup->SetActive(false);
}

void CraftingCardManagerRowCellView::ReleaseCardButtonPressed() {
  ClosePopups();
  const CardModel card = cardManager->cardModel;
  const int spare = UnlockedCopies(card) - 1;
  const char* question =
      spare > 1
          ? "You have [NUMBER] available copies of this protected card.\\n Would you like to release them "
            "for crafting?"
          : "You have [NUMBER] available copy of this protected card.\\n Would you like to release it for "
            "crafting?";
  BasicPopupController::Ask(card->name, Localised::Of(question, spare), "Release")
      .Then(&Builder(), [builder = &Builder(), card = card](bool release) {
        if (release) builder->Release(card->id);
      });
}
