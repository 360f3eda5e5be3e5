#pragma once
#include "collection/viewer/CardInfoModal.h"
#include "crafting/formulas/CraftingRequests.h"

class FusionCardManagerRowCellView;

// The ingredients of the fusion that makes the card, or that it is needed for.
class FusionIngredientsModal : public CardInfoModal {
 public:
  FusionIngredientsModal();
  static std::optional<int> GetFusionId(const RWCardModel& card);
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  std::vector<Ref<FusionCardManagerRowCellView>> cells;
  Ref<Text> productText;

  bool HasContent(const RWCardModel& card) const override { return GetFusionId(card).has_value(); }
  void LoadContent() override;
  void Refresh() override;
  void ShowCard(const CardModel& card);
  void LoadFusionIngredients(const FusionFormulaResponse& formula);
};
