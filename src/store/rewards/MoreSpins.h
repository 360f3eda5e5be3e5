#pragma once
#include "store/RewardRequests.h"

class Button;
class Image;

// In the wheel's place once all spins are used: an advert brings one more, and golden ones are sold.
class MoreSpins : public Component {
 public:
  void Show(const std::vector<RewardChannel>& channels);  // of the consumable spins, with their pictures
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Button> adButton;
  Ref<Object> adSpinner, usedLabel, goldOffer, goldButtonRow, goldUsedLabel;
  Ref<Image> adPicture, goldPicture;
  std::vector<Ref<Button>> goldButtons;

  std::vector<RewardChannel> channels;

  void OfferAdvert();
  void ShowPicture(Image& view, int channel, bool used) const;
  void OfferGold();
};
