#pragma once
#include "engine/core/Component.h"

// Stands beside an AvatarHelper: opens what can be done about the player whom that shows.
class PlayerButton : public Component {
 public:
  void Bind(Binder& bind) override;
};
