#pragma once
#include "collection/viewer/CardInfoModal.h"

// The card's ability, in letters that can be read.
class AbilityModal : public CardInfoModal {
 public:
  AbilityModal();
  void Bind(Binder& bind) override;

 private:
  Ref<Text> headerText, contentText;
  bool HasContent(const RWCardModel& card) const override { return !card.abilityText.empty(); }
  void LoadContent() override;
};
