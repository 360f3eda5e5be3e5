#pragma once
#include "cards/views/CardManagerView.h"

// The gallery's page of cards.
class CardsPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<CardManagerView> largeCard;
  Ref<Object> shelf;

  void FlipPressed();
};
