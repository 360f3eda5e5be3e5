#include "crafting/ingredients/FusionMenuController.h"

#include "account/Customer.h"
#include "app/Backend.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardViewer.h"
#include "crafting/formulas/CraftedCard.h"
#include "crafting/ingredients/FusionCardManagerRowCellView.h"
#include "crafting/ingredients/LastCardWarningPopup.h"
#include "crafting/ingredients/ProtectedCardPopup.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<FusionMenuController> registered;
}

void FusionMenuController::Bind(Binder& bind) {
  bind("product", middleFusionCardView)("cell", cardManagerViewsList)("bottomRow", bottomRow);
  bind("fuseButton", fuseButton)("nameLabel", nameLabel);
  bind.Action("FuseButtonPressed", &FusionMenuController::FuseButtonPressed);
}

Answer<Ref<FusionMenuController>> FusionMenuController::Open(int formulaID) {
  const Answer<Ref<FusionMenuController>> opened;
  CanvasOverlay* overlay = CanvasOverlay::Instance();
  Send<GetFusionFormulaRequest>(formulaID).Then(overlay, [=, loading = LoadingView()](const auto& request) {
    if (!request->succeeded) return opened(nullptr);
    auto& menu = overlay->Open<FusionMenuController>("Crafting/FusionMenu");
    menu.formulaID = formulaID;
    menu.response = request->answer;
    opened(menu);
  });
  return opened;
}

void FusionMenuController::Awake() {
  for (const auto& cell : cardManagerViewsList)
    cell->pressed.Add(this, &FusionMenuController::ZoomInOnCardModel);
  middleFusionCardView->pressed.Add(this, &FusionMenuController::ZoomInOnCardModel);
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (path == AddressPath("fusion/start/{}", formulaID) && !fusing.Running())
      fusing = StartRoutine(FuseCurrentCardModel(response));
  });
  CardSummaryManager::Instance()->changed.Add(this, [this] {
    if (!fusing.Running()) ReloadFormula();
  });
}

FusionMenuController::Needs FusionMenuController::NeedsOf(const FusionFormulaResponse& formula) {
  const auto owned = CardSummaryManager::Instance();
  Needs needs;
  for (const auto& [card, copies] : formula.card_model) {
    if (copies.protectedCount + copies.available < copies.required) {
      needs.enough = false;
      break;
    }
    if (copies.available < copies.required)
      needs.protectedCopies.insert_or_assign(card, copies.required - copies.available);
    if (owned && owned->UnlockedCountForCardModel(card) <= copies.required) needs.lastCards.push_back(card);
  }
  return needs;
}

void FusionMenuController::SetFormulaResponse(const FusionFormulaResponse& formula) {
  response = formula;
  displayCardModelsForZoomedInView.clear();
  for (const auto& cell : cardManagerViewsList) cell->object().SetActive(false);
  const size_t count = formula.card_model.size();
  size_t place = 0;
  for (const auto& [id, copies] : formula.card_model) {
    if (count == 4 && place == 2) ++place;  // two in each row
    if (place == cardManagerViewsList.size()) break;
    const CardModel card = DatabaseManager::GetCardModel(id);
    auto& cell = *cardManagerViewsList[place++];
    if (!card) continue;
    cell.object().SetActive(true);
    cell.SetIngredient(card, copies);
    cell.LoadCardModel();
    displayCardModelsForZoomedInView.push_back(card);
  }
  bottomRow->SetActive(count > 3);
  fuseButton->SetInteractable(count > 0 && NeedsOf(formula).enough);

  const auto& products = formula.product.card_model;
  const CardModel made = products.empty() ? nullptr : DatabaseManager::GetCardModel(products.begin()->first);
  middleFusionCardView->SetData(made);
  middleFusionCardView->LoadCardModel();
  nameLabel->SetText(made ? made->name : "");
  if (made) displayCardModelsForZoomedInView.push_back(made);
}

void FusionMenuController::ReloadFormula() {
  Send<GetFusionFormulaRequest>(formulaID).Then(this, [this](const auto& request) {
    if (request->succeeded) SetFormulaResponse(request->answer);
  });
}

// Cards may be protected there.
void FusionMenuController::ZoomInOnCardModel(const CardModel& card) {
  CardViewer::Open(displayCardModelsForZoomedInView, card).closed.Add(this, [this] { ReloadFormula(); });
}

void FusionMenuController::FuseButtonPressed() {
  if (!fusing.Running()) fusing = StartRoutine(Fuse());
}

Routine FusionMenuController::Fuse() {
  const FusionFormulaResponse seen = response;
  const Needs needs = NeedsOf(seen);
  if (!needs.protectedCopies.empty()) {
    if (!co_await ProtectedCardPopup::AskToRelease("One or more of your fusion ingre", needs.protectedCopies))
      co_return ReloadFormula();  // some may have been released
  } else if (!needs.lastCards.empty()) {
    if (!co_await LastCardWarningPopup::Ask("You will have no more of these cards if fusion",
                                            needs.lastCards))
      co_return ReloadFormula();
  }
  co_await FuseCurrentCardModel(seen);
}

Routine FusionMenuController::FuseCurrentCardModel(FusionFormulaResponse seen) {
  const LoadingView loading;
  if (unclaimed == 0) {
    const auto start = co_await Send<StartFusionRequest>(formulaID, seen);
    if (!start->succeeded) co_return ReloadFormula();  // the ingredients may be others, or released for it
    unclaimed = start->answer.fusionId;
  }
  const auto claim = co_await Send<ClaimFusionRequest>(unclaimed);
  if (claim->HasAnswer()) unclaimed = 0;
  if (!claim->succeeded) {
    UpdateOwnership({});  // perhaps only the answer was lost
    ReloadFormula();
    co_return;
  }
  co_await claim->cardsUpdated;
  // The next one to be ready is news again.
  Services::Current().preferences.Delete(
      fmt::format("{}_{}", Customer::Instance()->custId, claim->answer.CardMade()));
  CraftedCard::RevealFusion(claim->answer, seen);
  Close();
}
