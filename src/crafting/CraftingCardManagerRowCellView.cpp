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
  ChoosingCardCell::Bind(bind);
  bind("availableLabel", availableLabel);
}

CraftingBuildView& CraftingCardManagerRowCellView::Builder() const {
  return static_cast<CraftingBuildView&>(*ccvc);
}

void CraftingCardManagerRowCellView::SetData(const CardModel& card) {
  cardManager->isReleased = card && Builder().IsReleased(card->id);
  ChoosingCardCell::SetData(card);
  if (card) availableLabel->SetText(Localised::Of("Available: <b>[NUMBER]</b>", UnlockedCopies(card)));
}

int CraftingCardManagerRowCellView::Chosen() const {
  return Builder().CountOfSameCardInList(cardManager->cardModel->id);
}

bool CraftingCardManagerRowCellView::IsKeptBack() const {
  const int card = cardManager->cardModel->id;
  const auto owned = CardSummaryManager::Instance();
  return owned && owned->IsCardProtected(card) && !Builder().IsReleased(card);
}

void CraftingCardManagerRowCellView::PlusButtonPressed() {
  const CardModel card = cardManager->cardModel;
  if (Builder().CheckIfNineCardsAdded()) return Explain(Localised::Of("Nine cards at most"));
  const int copies = UnlockedCopies(card);
  if (Chosen() < copies) return Builder().AddCardToCraftingCardsList(card);
  Explain(Localised::Count(copies, "Sorry, you only have [NUMBER] copy craft",
                           "Sorry, you only have [NUMBER] copies craft"));
}

void CraftingCardManagerRowCellView::MinusButtonPressed() {
  Builder().RemoveCardFromCraftingCardsList(cardManager->cardModel->id);
}

void CraftingCardManagerRowCellView::ReleaseCardButtonPressed() {
  const CardModel card = cardManager->cardModel;
  const int spare = UnlockedCopies(card) - 1;
  const std::string question = Localised::Count(
      spare,
      "You have [NUMBER] available copy of this protected card.\\n Would you like to release it for "
      "crafting?",
      "You have [NUMBER] available copies of this protected card.\\n Would you like to release them for "
      "crafting?");
  BasicPopupController::Ask(card->name, question, "Release")
      .Then(&Builder(), [builder = &Builder(), card = card](bool release) {
        if (release) builder->Release(card->id);
      });
}
