#pragma once
#include "app/BackendRequest.h"

// Players follow each other: both ways makes friends, one way is a request that waits for an answer.

// Asks for a friendship, or accepts one. By name, or by customer id for players who have none.
struct AddFriendRequest : BackendRequest<> {
  AddFriendRequest(const std::string& friendID, const std::string& nickname)
      : BackendRequest(nickname.empty()
                           ? WebRequest::Post("friends/following/{}", friendID).Body(Json::object())
                           : WebRequest::Post("friends/following/").Body({{"nickname", nickname}})) {}
};
