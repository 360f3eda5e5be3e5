#pragma once
#include "battle/engine/records/PlayerData.h"
#include "engine/core/Object.h"

class AvatarHelper;
class TarvoRawImage;
class Text;

// One of two players who meet: the picture, the name, and what the cards are dressed in.
class VersusSide : public Component {
 public:
  void Show(const PlayerData& player);
  void RevealLasers(std::array<double, 3> delays);  // strokes of light, one after the other

  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> nameLabel;
  Ref<TarvoRawImage> cardBack, deckSleeve, cardInSleeve;
  std::vector<Ref<Object>> lasers;
};
