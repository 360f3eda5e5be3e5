#include "social/FriendRequests.h"

#include "account/Customer.h"

bool BlockedUsers::Holds(const std::string& custId) const {
  return std::ranges::any_of(
      users, [&](const TQBlockedUser& user) { return std::to_string(user.blocked) == custId; });
}

void BlockedUsersRequest::Succeeded() {
  if (Customer* player = Customer::Instance()) player->Get<BlockedUsers>().users = answer;
}
