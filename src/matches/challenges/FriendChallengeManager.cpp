#include "matches/challenges/FriendChallengeManager.h"

#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/ShownName.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/World.h"
#include "matches/TauntNotificationController.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/FriendChallengeRecievedPopup.h"
#include "services/Services.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

FriendChallengeManager::FriendChallengeManager(Customer& player) : customer(player) {}

FriendChallengeManager* FriendChallengeManager::Instance() {
  Customer* player = Customer::Instance();
  return player ? &player->Get<FriendChallengeManager>() : nullptr;
}

DataReference FriendChallengeManager::NodeOf(const std::string& custId) {
  return Services::Current().database.Reference("friend_challenges/" + custId);
}

void FriendChallengeManager::GetChallengeRequests() {
  reference = NodeOf(customer.custId);
  reference.Read([self = Ref(this)](const DataSnapshot& snapshot) {
    if (!self) return;
    if (!snapshot.error.empty()) return LogError("Error getting challenge requests! {}", snapshot.error);
    // Only what was seen: an invitation may come this very moment.
    Json old = Json::object();
    if (snapshot.value.is_object())
      for (const auto& [key, member] : snapshot.value.items()) old[key] = nullptr;
    if (!old.empty()) self->reference.Update(old);
    self->reference.On(DataEvent::ChildAdded, self,
                       [manager = self.Get()](const DataSnapshot& member) { manager->ChildAdded(member); });
    self->reference.On(DataEvent::ChildRemoved, self, [manager = self.Get()](const DataSnapshot& member) {
      if (manager->challenges.erase(member.key) > 0) manager->challengesUpdated();
    });
  });
}

void FriendChallengeManager::ChildAdded(const DataSnapshot& member) {
  try {
    FindMember(member.value, "tauntID") ? ShowTaunt(member) : Receive(member);
  } catch (const DataError& error) {
    LogWarning("What another player sent can't be read: {}", error.what());
    reference.Child(member.key).Remove();
  }
}

void FriendChallengeManager::ShowTaunt(const DataSnapshot& member) {
  constexpr double shown = 5;
  if (AppStaticData::Get().disabledTaunts) return;
  auto taunt = FromJson<TQTauntToShow>(member.value);
  taunt.id = member.key;
  taunt.nickname = ShownNameOfPeer(taunt.nickname);
  CanvasOverlay::Instance()
      ->Notify<TauntNotificationController>("Notifications/TauntReceivedNotification")
      .tauntToShow = taunt;
  RemoveLater(member.key, shown);
}

void FriendChallengeManager::Receive(const DataSnapshot& member) {
  constexpr double reactionTime = 2;
  auto challenge = FromJson<TQFriendChallenge>(member.value);
  if (const std::string problem = challenge.customRules.WhyUnplayable(); !problem.empty())
    throw DataError("nobody can play by such rules: " + problem);
  challenge.id = member.key;
  challenge.opponentCustId = customer.custId;
  challenge.nickname = ShownNameOfPeer(challenge.nickname);
  // Of two who challenge each other at once, one waits, and the other is asked.
  if (friendChallengePopup && friendChallengePopup->IsFor(challenge.custId)) {
    if (customer.custId < challenge.custId) return;
    friendChallengePopup->CancelRequestButtonPressed();
  }
  if (!IsFree()) {
    LogInfo("Got a challenge request, but busy so declined it");
    return RemoveLater(member.key, reactionTime);
  }
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  challenges[challenge.id] = challenge;
  challengesUpdated();
  FriendChallengeRecievedPopup::Open(challenge);
}

bool FriendChallengeManager::IsFree() const {
  return customer.custProfile.onlineV2 == OnlineStatus::Online && !receivedInvite &&
         AppStaticData::Get().appLoaded &&  // nor is anybody led away from the first steps
         !GameStaticData::InBattle() && !SceneUtilities::ContainsScene("GameSearchScene");
}

void FriendChallengeManager::RemoveLater(const std::string& key, double seconds) {
  World::Current().timers.Add(this, seconds, 0, [this, key] { reference.Child(key).Remove(); });
}

void FriendChallengeManager::RemoveChallengeAlert(const TQFriendChallenge& challenge) const {
  if (!challenge.id.empty()) NodeOf(challenge.opponentCustId).Child(challenge.id).Remove();
}
