#pragma once
#include "account/Customer.h"
#include "account/CustomerSummary.h"
#include "app/BackendRequest.h"
#include "cards/ownership/OwnershipRequests.h"
#include "social/friends/RWFriend.h"

// Players follow each other: both ways makes friends, one way is a request that waits for an answer.

// Kept in the `Customer`, as they were last heard of.
struct KnownFriends {
  std::vector<RWFriend> players;
};

struct FriendsRequest : BackendRequest<std::vector<RWFriend>> {
  FriendsRequest() : BackendRequest(WebRequest::Get("friends/followers/me")) {}
  void Succeeded() override;
};

// Asks for a friendship, or accepts one. By name, or by customer id for players who have none.
struct AddFriendRequest : BackendRequest<> {
  AddFriendRequest(const std::string& friendID, const std::string& nickname)
      : BackendRequest(nickname.empty()
                           ? WebRequest::Post("friends/following/{}", friendID).Body(Json::object())
                           : WebRequest::Post("friends/following/").Body({{"nickname", nickname}})) {}
};

// Refuses a request, or ends a friendship.
struct RejectFriendRequest : BackendRequest<> {
  explicit RejectFriendRequest(const std::string& friendID)
      : BackendRequest(WebRequest::Delete("friends/follower/{}", friendID)) {}
};

// Takes back a request of one's own.
struct RemoveFriendRequest : BackendRequest<> {
  explicit RemoveFriendRequest(const std::string& friendID)
      : BackendRequest(WebRequest::Delete("friends/following/{}", friendID)) {}
};

// Tells how the player and another one stand to each other, and again whenever one of them changes that.
// Without a summary nobody has answered.
void FollowFriendship(const Component* owner, const std::string& custId,
                      std::function<void(const CustomerSummary*)> tell);

// Players whose names begin like this.
struct SuggestFriendsRequest : BackendRequest<std::vector<FriendSuggestion>> {
  explicit SuggestFriendsRequest(const std::string& searchString)
      : BackendRequest(WebRequest::Get("friends/suggestions/{}", searchString).Header("version", "3")) {}
};

// The players' ids, out of one's friends, who own a card.
struct FriendCardModelRequest : BackendRequest<std::vector<int64_t>> {
  explicit FriendCardModelRequest(int cmid)
      : BackendRequest(WebRequest::Get("friends/cardModelSearch/{}", cmid)) {}
};

// --- Blocked players ---

// Kept in the `Customer`, and up to date after each of the requests below:
//
//   Customer::Instance()->Get<BlockedUsers>().Holds(post.custId)
struct BlockedUsers {
  std::vector<TQBlockedUser> users;
  Event<> changed;
  int changes = 0;     // by the player
  bool known = false;  // they have come once
  bool Holds(const std::string& custId) const;
};

struct BlockedUsersRequest : BackendRequest<std::vector<TQBlockedUser>> {
  BlockedUsersRequest() : BackendRequest(WebRequest::Get("friends/blocked/me")) {}
  void Succeeded() override;

 private:
  const int changesBefore = Customer::Instance()->Get<BlockedUsers>().changes;
};

// Ends a friendship, and the offers between the two.
struct BlockUserRequest : BackendRequest<> {
  explicit BlockUserRequest(const TQBlockedUser& user)
      : BackendRequest(WebRequest::Post("friends/blocked/{}", user.blocked)), user(user) {}
  void Succeeded() override;

 private:
  const TQBlockedUser user;
};

struct UnblockUserRequest : BackendRequest<> {
  explicit UnblockUserRequest(const std::string& customerID)
      : BackendRequest(WebRequest::Delete("friends/blocked/{}", customerID)), customerID(customerID) {}
  void Succeeded() override;

 private:
  const std::string customerID;
};
