#pragma once
#include "battle/engine/records/PlayerData.h"
#include "engine/ui/Text.h"
#include "social/AvatarHelper.h"

// One of two players who meet: the picture and the name.
class VersusSide : public Component {
 public:
  void Show(const PlayerData& player);
  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> initialLabel, nameLabel;
};
