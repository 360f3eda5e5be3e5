#pragma once
#include "account/CustomerSummary.h"
#include "matches/challenges/TQFriendChallenge.h"
#include "services/LiveDatabase.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/overlay/NotificationBlock.h"
#include "ui/popups/Popup.h"

class Text;
struct RoomPlayer;

// Challenges a friend and waits for the answer, in the room where the two are to meet. The invitation lies in
// the friend's node only while the player waits; whatever ends this popup takes it back.
class FriendChallengePopup : public Popup {
 public:
  // Null while the player is being challenged.
  static FriendChallengePopup* Open(const CustomerSummary& opponent, TQFriendChallenge::GameType gameType,
                                    const LeagueRules& rules);
  Event<> sent;  // the friend can see the invitation

  void CancelRequestButtonPressed() { Close(); }
  bool IsFor(const std::string& custId) const { return challengeRequest.opponentCustId == custId; }

  void Bind(Binder& bind) override;
  void Opened() override;
  void Hidden() override;
  void BackPressed() override;

 private:
  enum class State { Connecting, Waiting, Accepted, Declined };

  const NotificationBlock undisturbed;
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> titleLabel, usernameLabel, timerLabel, decisionLabel;
  Ref<Object> cancelButton, decisionObject, acceptedObject, declinedObject;
  TQFriendChallenge challengeRequest;
  DataReference reference;
  State state = State::Connecting;
  RoutineHandle countdown;
  Timer friendGone;
  bool isFollowed = false;  // the invitation, for an answer
  bool lineBroke = false;   // just now
  bool meets = false;       // both go on to their decks

  Routine KeepRoom();
  Routine WatchLine();
  void FollowFriend();
  Routine CancelBattleRequestCountdown();
  void SendInvitation();
  void EnteredRoom();
  void PlayerEntered(const RoomPlayer& player);
  void Decide(State decision);
};
