#pragma once
#include "collection/viewer/CardInfoModal.h"

// How many copies the player has.
class ShiniesModal : public CardInfoModal {
 public:
  void Bind(Binder& bind) override;

 private:
  Ref<Text> countText;
  bool HasContent(const RWCardModel&) const override { return true; }
  void LoadContent() override;
  void Refresh() override { LoadContent(); }
};
