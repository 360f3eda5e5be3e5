#pragma once
#include "engine/core/Component.h"

// An invitation to a waiting league game. It has a place of its own on the overlay, and goes when the player
// is busy; its object carries the tag.
class LeagueRoomNotification : public Component {
 public:
  static constexpr const char* tag = "LeagueGameNotification";
  virtual void CloseNotification() = 0;
};
