#pragma once
#include "account/Customer.h"
#include "engine/data/OrderedMap.h"
#include "matches/challenges/TQFriendChallenge.h"
#include "services/LiveDatabase.h"

class FriendChallengePopup;

// Hears what other players send to the signed-in one: invitations to a battle, and taunts after one. Both lie
// in the player's own node of the live database until they are answered or seen.
class FriendChallengeManager : public Referable {
 public:
  explicit FriendChallengeManager(Customer& player);
  static FriendChallengeManager* Instance();  // null while nobody is signed in

  // Once, when the player is loaded. What came while the player was away is dropped.
  void GetChallengeRequests();
  // Tells the challenger that there will be no battle.
  void RemoveChallengeAlert(const TQFriendChallenge& challenge) const;

  static DataReference NodeOf(const std::string& custId);

  int ChallengesCount() const { return static_cast<int>(challenges.size()); }
  Event<> challengesUpdated;                              // one came or went
  OrderedMap<std::string, TQFriendChallenge> challenges;  // that the player may still answer, by id
  bool receivedInvite = false;                            // the player is being asked; sends none meanwhile
  Ref<FriendChallengePopup> friendChallengePopup;         // the player's own invitation, while it waits

 private:
  Customer& customer;
  DataReference reference;

  void ChildAdded(const DataSnapshot& member);
  void ShowTaunt(const DataSnapshot& member);
  void Receive(const DataSnapshot& member);
  void RemoveLater(const std::string& key, double seconds);
  bool IsFree() const;
};
