#pragma once
#include "engine/core/Object.h"

class Button;

// In the wheel's place once all spins are used: an advert brings one more, and golden ones are sold.
class MoreSpins : public Component {
 public:
  void Show();
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Button> adButton;
  Ref<Object> adSpinner, usedLabel, goldOffer;
  std::vector<Ref<Button>> goldButtons;

  void OfferAdvert();
  void OfferGold();
};
