#pragma once
#include "battle/engine/rules/RoundLozenge.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"

// The logo of the collection that a round features, and what its cards gain. Hidden in rounds without one.
class FeaturedCollectionView : public Component {
 public:
  void Show(const RoundLozenge& round);
  void Bind(Binder& bind) override;

 private:
  Ref<Image> logo;
  Ref<Panel> bonusBadge;  // not on small signs
  Ref<Text> bonusText;
};
