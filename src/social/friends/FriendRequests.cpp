#include "social/friends/FriendRequests.h"

#include "account/AccountRequests.h"
#include "app/Backend.h"
#include "app/InBackground.h"
#include "services/Services.h"

namespace {
std::string IdOf(const TQBlockedUser& user) { return std::to_string(user.blocked); }

struct FriendshipRequest : GetCustomerSummaryRequest {
  explicit FriendshipRequest(const std::string& custId) : GetCustomerSummaryRequest(custId) {
    isQuiet = true;
  }
};
}  // namespace

bool BlockedUsers::Holds(const std::string& custId) const {
  return std::ranges::count(users, custId, IdOf) > 0;
}

void FriendsRequest::Succeeded() {
  Backend::Current().Settle("friends/follow");
  Customer::Instance()->Get<KnownFriends>().players = answer;
}

void FollowFriendship(const Component* owner, const std::string& custId,
                      std::function<void(const CustomerSummary*)> tell) {
  const auto asked = std::make_shared<int>(0);  // only the last answer counts
  Services::Current()
      .database.Reference("following/" + Customer::Instance()->custId)
      .On(DataEvent::Value, owner, [=](const DataSnapshot&) {
        Send<FriendshipRequest>(custId).Then(owner, [=, number = ++*asked](const auto& request) {
          if (number == *asked) tell(request->succeeded ? &request->answer : nullptr);
        });
      });
}

void BlockedUsersRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player) return;
  auto& blocked = player->Get<BlockedUsers>();
  if (blocked.changes != changesBefore) return;  // a newer one is on its way
  Backend::Current().Settle("friends/blocked/");
  const bool isNews =
      !std::exchange(blocked.known, true) || !std::ranges::equal(blocked.users, answer, {}, IdOf, IdOf);
  blocked.users = answer;
  if (isNews) blocked.changed();
}

// Both are seen at once; the list comes anew all the same.
void BlockUserRequest::Succeeded() {
  auto& blocked = Customer::Instance()->Get<BlockedUsers>();
  if (!blocked.Holds(IdOf(user))) blocked.users.push_back(user);
  ++blocked.changes;
  blocked.changed();
  Send<InBackground<BlockedUsersRequest>>();
  UpdateOwnership({});
}

void UnblockUserRequest::Succeeded() {
  auto& blocked = Customer::Instance()->Get<BlockedUsers>();
  std::erase_if(blocked.users, [this](const TQBlockedUser& user) { return IdOf(user) == customerID; });
  ++blocked.changes;
  blocked.changed();
  Send<InBackground<BlockedUsersRequest>>();
}
