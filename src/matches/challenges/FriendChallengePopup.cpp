#include "matches/challenges/FriendChallengePopup.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/MatchmakingManager.h"
#include "matches/challenges/FriendChallengeManager.h"
#include "services/Services.h"
#include "social/friends/OnlineStatusLabel.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FriendChallengePopup> registered;
MatchRooms& Rooms() { return *Services::Current().rooms; }
}  // namespace

void FriendChallengePopup::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("titleLabel", titleLabel)("usernameLabel", usernameLabel);
  bind("timerLabel", timerLabel)("decisionLabel", decisionLabel)("cancelButton", cancelButton);
  bind("decisionObject", decisionObject)("acceptedObject", acceptedObject)("declinedObject", declinedObject);
  bind.Action("CancelRequestButtonPressed", &FriendChallengePopup::CancelRequestButtonPressed);
}

FriendChallengePopup* FriendChallengePopup::Open(const CustomerSummary& opponent,
                                                 TQFriendChallenge::GameType gameType,
                                                 const LeagueRules& rules) {
  FriendChallengeManager* manager = FriendChallengeManager::Instance();
  if (!manager || manager->receivedInvite || manager->friendChallengePopup) return nullptr;
  auto& popup = CanvasOverlay::Instance()->Open<FriendChallengePopup>("Game/FriendChallengePopup");
  manager->friendChallengePopup = popup;
  popup.reference = FriendChallengeManager::NodeOf(opponent.custId).Push();
  const Customer& player = *Customer::Instance();
  popup.challengeRequest = {.id = popup.reference.Key(),
                            .nickname = player.nickname(),
                            .custId = player.custId,
                            .opponentCustId = opponent.custId,
                            .opponentNickname = opponent.nickname,
                            .gameType = gameType,
                            .customRules = rules};
  return &popup;
}

void FriendChallengePopup::Opened() {
  avatarHelper->LoadAvatarForUser(challengeRequest.opponentCustId);
  titleLabel->SetText(Localised::Of(challengeRequest.Title()));
  usernameLabel->SetText(ShownName(challengeRequest.opponentNickname));
  Rooms().joinedRoom.Add(this, &FriendChallengePopup::EnteredRoom);
  Rooms().playerEntered.Add(this, &FriendChallengePopup::PlayerEntered);
  CustomerManager::Instance()->presenceChanged.Add(this, [this](OnlineStatus status) {
    if (status == OnlineStatus::Offline) Close();  // signed out
  });
  StartRoutine(KeepRoom());
  FollowFriend();
}

// Whose game has ended will never answer. A line that breaks for a moment comes back sooner.
void FriendChallengePopup::FollowFriend() {
  constexpr double patience = 15;
  OnlineStatusLabel::PresenceOf(challengeRequest.opponentCustId)
      .On(DataEvent::Value, this, [this](const DataSnapshot& presence) {
        friendGone.Cancel();
        if (presence.error.empty() && OnlineStatusLabel::StatusIn(presence) == OnlineStatus::Offline)
          friendGone = After(patience, [this] { Decide(State::Declined); });
      });
}

// The room ends with the connection; then it is made anew, so that the friend still finds it.
Routine FriendChallengePopup::KeepRoom() {
  constexpr double pause = 2, longestReturn = 12;
  while (Customer::Instance() && state != State::Accepted) {
    const auto entered =
        MatchmakingManager::Instance()->CreateFriendRoom(challengeRequest.id, challengeRequest.customRules);
    co_await entered;
    while (Rooms().Room()) {
      co_await Until([] { return !Rooms().Room(); });
      // The manager tries to come back first: with the friend inside, the room is still there.
      co_await Until([] { return Rooms().Room() || !GameStaticData::gameConfig; }, longestReturn);
    }
    if (!entered.Value().empty()) co_await Seconds(pause);
  }
}

// Also after the line broke: the friend may have come meanwhile.
void FriendChallengePopup::EnteredRoom() {
  const std::vector<RoomPlayer> players = Rooms().Room()->players;
  for (const RoomPlayer& player : players) PlayerEntered(player);
  if (state == State::Connecting) SendInvitation();
}

Routine FriendChallengePopup::WatchLine() {
  constexpr double untilAllIsKnown = 10;  // also over a slow line
  // While nothing is asked for, only the room tells.
  const auto holds = [] { return Rooms().IsConnected() && Services::Current().network->Reachable(); };
  while (true) {
    co_await Until([holds] { return !holds(); });
    lineBroke = true;
    co_await Until(holds);
    co_await Seconds(untilAllIsKnown);
    lineBroke = false;
  }
}

void FriendChallengePopup::SendInvitation() {
  state = State::Waiting;
  if (!countdown.Running()) countdown = StartRoutine(CancelBattleRequestCountdown());
  Json record = ToJson(challengeRequest);
  record["timestamp"] = ServerTimestamp();
  reference.SetOnDisconnect(nullptr);
  reference.Set(record);
  LogInfo("invite sent");
  if (std::exchange(isFollowed, true)) return;
  StartRoutine(WatchLine());
  reference.On(DataEvent::Value, this, [this](const DataSnapshot& invitation) {
    if (invitation.Exists() || !invitation.error.empty()) return;
    if (state != State::Waiting) return;
    // One that ended with the connection goes out anew, once.
    if (!std::exchange(lineBroke, false)) return Decide(State::Declined);
    state = State::Connecting;
    if (Rooms().Room()) SendInvitation();
  });
  sent();
}

Routine FriendChallengePopup::CancelBattleRequestCountdown() {
  for (int seconds = 1; state == State::Waiting; ++seconds) {
    timerLabel->SetText(std::to_string(seconds));
    co_await Seconds(1);
  }
}

void FriendChallengePopup::PlayerEntered(const RoomPlayer& player) {
  if (player.userId != challengeRequest.opponentCustId) return;
  if (state == State::Connecting) state = State::Waiting;
  Decide(State::Accepted);
}

void FriendChallengePopup::Decide(State decision) {
  if (state != State::Waiting) return;
  state = decision;
  const bool accepted = decision == State::Accepted;
  decisionLabel->SetText(Localised::Of(accepted ? "Accepted" : "Declined"));
  decisionObject->SetActive(false);
  (accepted ? acceptedObject : declinedObject)->SetActive(true);
  cancelButton->SetActive(false);
  After(1, [this, accepted] {
    meets = accepted;
    if (accepted) MatchmakingManager::Instance()->GoToDecks();
    Close();
  });
}

// Once the friend has accepted, there is nothing to take back.
void FriendChallengePopup::BackPressed() {
  if (cancelButton->ActiveSelf()) Close();
}

void FriendChallengePopup::Hidden() {
  if (reference) reference.Remove();
  if (meets || world().HasQuit()) return;
  MatchmakingManager::Instance()->AbandonGame();
}
