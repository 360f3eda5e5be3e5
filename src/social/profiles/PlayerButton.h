#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Stands beside an AvatarHelper: opens what can be done about the player whom that shows.
class PlayerButton : public Component {
 public:
  Event<> closed;  // what it has opened: they may be friends now
  void Bind(Binder& bind) override;
};
