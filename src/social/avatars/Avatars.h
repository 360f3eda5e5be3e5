#pragma once
#include <string>
#include <vector>

#include "app/BackendRequest.h"

// The faces that players show one another, by their keys. `AvatarHelper::PictureOf` tells a key's picture.
//
//   for (const std::string& key : co_await Avatars::Classic()) ...
//   Avatars::Wear(key);
namespace Avatars {

// Those that everybody has, in the order in which they are offered; none when they can't be read.
Answer<std::vector<std::string>> Classic();
// Shows the player with it from now on. What isn't the player's own the backend takes back.
void Wear(const std::string& key);

}  // namespace Avatars

// Marks avatars as favourites or no longer; answers with all favourites. What comes takes the place of what
// goes.
struct SetFavouriteAvatarRequest : BackendRequest<std::vector<std::string>> {
  explicit SetFavouriteAvatarRequest(const Json& avatars)
      : BackendRequest(WebRequest::Post("noncon/favoriteAvatars").Body(avatars).ChangesSomething()) {}
};
