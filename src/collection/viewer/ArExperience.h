#pragma once
#include "engine/core/Object.h"

class CardManagerView;

// A card as if it lay before the player, to be moved, flicked and turned over. Phones with a camera would
// show their surroundings behind it.
class ArExperience : public Component {
 public:
  void Start() override;
  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> card;
  void CardPressed();
};
