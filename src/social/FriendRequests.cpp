#include "social/FriendRequests.h"

#include "account/Customer.h"
#include "app/Backend.h"

bool BlockedUsers::Holds(const std::string& custId) const {
  return std::ranges::any_of(
      users, [&](const TQBlockedUser& user) { return std::to_string(user.blocked) == custId; });
}

void FriendsRequest::Succeeded() { Backend::Current().Settle("friends/follow"); }

void BlockedUsersRequest::Succeeded() {
  Backend::Current().Settle("friends/blocked/");
  if (Customer* player = Customer::Instance()) player->Get<BlockedUsers>().users = answer;
}
