#pragma once
#include "engine/ui/Text.h"
#include "social/AvatarHelper.h"

// One of two players who meet: the picture and the name.
class VersusSide : public Component {
 public:
  void Show(const std::string& nickname, const std::string& custId);
  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> initialLabel, nameLabel;
};
