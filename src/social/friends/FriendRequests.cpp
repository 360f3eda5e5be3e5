#include "social/friends/FriendRequests.h"

#include "account/Customer.h"
#include "app/Backend.h"

bool BlockedUsers::Holds(const std::string& custId) const {
  return std::ranges::any_of(
      users, [&](const TQBlockedUser& user) { return std::to_string(user.blocked) == custId; });
}

void FriendsRequest::Succeeded() { Backend::Current().Settle("friends/follow"); }

void BlockedUsersRequest::Succeeded() {
  Backend::Current().Settle("friends/blocked/");
  Customer* player = Customer::Instance();
  if (!player) return;
  auto& blocked = player->Get<BlockedUsers>();
  blocked.users = answer;
  blocked.changed();
}
