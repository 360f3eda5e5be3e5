#pragma once
#include "collection/viewer/CardInfoModal.h"

// The card's tags, which some abilities look for.
class TagsModal : public CardInfoModal {
 public:
  TagsModal();

 private:
  bool HasContent(const RWCardModel& card) const override { return !card.tags.empty(); }
  void LoadContent() override;
};
