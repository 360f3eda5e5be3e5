#include "collection/viewer/FusionIngredientsModal.h"

#include "app/InBackground.h"
#include "collection/viewer/InfoModalStatus.h"
#include "collection/viewer/ZoomedController.h"
#include "crafting/ingredients/FusionCardManagerRowCellView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<FusionIngredientsModal> registered;
}

FusionIngredientsModal::FusionIngredientsModal() { id = InfoModalStatus::FusionIngredients; }

void FusionIngredientsModal::Bind(Binder& bind) {
  CardInfoModal::Bind(bind);
  bind("cell", cells)("productText", productText);
}

void FusionIngredientsModal::Awake() {
  CardInfoModal::Awake();
  for (const auto& cell : cells) cell->pressed.Add(this, &FusionIngredientsModal::ShowCard);
}

// The ingredients have a viewer of their own, above this one. There each tells of them again.
void FusionIngredientsModal::ShowCard(const CardModel& card) {
  CardList ingredients;
  for (const auto& cell : cells)
    if (cell->object().ActiveSelf()) ingredients.push_back(cell->cardManager->cardModel);
  auto& viewer = *object().GetInParent<ZoomedController>();
  if (viewer.Cards() == ingredients) return viewer.SetCardModelsWithStartingCardModel(ingredients, card);
  CardViewer::Open(ingredients, card).closed.Add(this, &FusionIngredientsModal::Refresh);
}

std::optional<int> FusionIngredientsModal::GetFusionId(const RWCardModel& card) {
  if (card.IsFusion()) return card.formulaID;
  if (card.IsComponent()) return std::atoi(card.componentFormulaID.c_str());
  return std::nullopt;
}

void FusionIngredientsModal::LoadContent() {
  SetLoaded(false);
  Send<GetFusionFormulaRequest>(*GetFusionId(*cardModel))
      .Then(this, [this, card = cardModel](const auto& formula) {
        if (card != cardModel) return;  // the page shows another one by now
        if (formula->succeeded) return LoadFusionIngredients(formula->answer);
        object().SetActive(false);
      });
}

void FusionIngredientsModal::Refresh() {
  for (const auto& cell : cells) cell->RefreshCellView();
  // The operator may have changed the formula itself.
  Send<InBackground<GetFusionFormulaRequest>>(*GetFusionId(*cardModel))
      .Then(this, [this, card = cardModel](const auto& formula) {
        if (card == cardModel && formula->succeeded) LoadFusionIngredients(formula->answer);
      });
}

void FusionIngredientsModal::LoadFusionIngredients(const FusionFormulaResponse& formula) {
  SetLoaded(true);
  auto ingredient = formula.card_model.begin();
  for (const auto& cell : cells) {
    const bool used = ingredient != formula.card_model.end();
    cell->object().SetActive(used);
    if (!used) continue;
    cell->SetIngredient(DatabaseManager::GetCardModel(ingredient->first), ingredient->second);
    cell->LoadCardModel();
    ++ingredient;
  }
  const auto& products = formula.product.card_model;
  const CardModel product =
      products.empty() ? nullptr : DatabaseManager::GetCardModel(products.begin()->first);
  productText->SetText(product ? product->name : "");
}
