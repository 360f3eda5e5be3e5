#pragma once
#include <string>

// What shows any player's avatar, for parts of the interface that can't know how: `AvatarHelper` does it.
struct PlayerPicture {
  virtual ~PlayerPicture() = default;
  virtual void ShowPlayer(const std::string& custId) = 0;
};
