#include "social/FriendsCell.h"

#include "app/Localised.h"
#include "app/ShownName.h"
#include "app/TimerFormatting.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/FriendsController.h"
#include "social/friends/FriendRequests.h"
#include "social/friends/OnlineStatusLabel.h"
#include "social/profiles/AvatarProfileController.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<FriendsCell> registered;

// And how long ago that was, where a time is known.
TimedText WithAge(const std::string& text, int64_t time) {
  if (time == 0) return text;
  const auto withAge = [text](int64_t age) { return text + " · " + TimerFormatting::GetAge(age).now; };
  return {(World::Current().clock.UtcNow() - time) / 1000, withAge, TimedText::year};
}

}  // namespace

void FriendsCell::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("usernameLabel", usernameLabel)("rankLabel", rankLabel);
  bind("onlineStatusLabel", onlineStatusLabel)("acceptButton", acceptButton)("declineButton", declineButton);
  bind("sendInviteButton", sendInviteButton)("battleButton", battleButton);
  bind("unblockButton", unblockButton);
  bind.Action("UnblockButtonPressed", &FriendsCell::UnblockButtonPressed);
  bind.Action("AcceptButtonPressed", &FriendsCell::AcceptButtonPressed);
  bind.Action("DeclineButtonPressed", &FriendsCell::DeclineButtonPressed);
  bind.Action("AvatarButtonPressed", &FriendsCell::AvatarButtonPressed);
}

void FriendsCell::Awake() { onlineStatusLabel->changed.Add(this, &FriendsCell::ShowLastSeen); }

void FriendsCell::SetData(FriendsController* list, const RWFriend& other) {
  const bool changed = shown.custId != other.custId;
  friendsViewController = list;
  shown = other;
  usernameLabel->SetText(ShownName(other.nickname));
  const bool waits = !other.mutual && !other.isSuggestedFriend && !other.isBlocked;
  rankLabel->SetText(!other.note.empty()         ? WithAge(Localised::Of(other.note), other.notedAt)
                     : waits && !other.direction ? Localised::Of("Friend Request Sent")
                                                 : other.Standing());
  battleButton->SetActive(other.mutual);
  acceptButton->SetActive(waits && other.direction);
  declineButton->SetActive(waits);
  sendInviteButton->SetActive(other.isSuggestedFriend);
  unblockButton->SetActive(other.isBlocked);
  onlineStatusLabel->object().SetActive(!other.isBlocked && other.notedAt == 0);  // a post needs the room
  if (!changed) ShowLastSeen();
  if (active && changed) Follow(true);
}

void FriendsCell::Follow(bool inView) {
  const bool follows = inView && !shown.custId.empty();
  onlineStatusLabel->Follow(follows ? shown.custId : "");
  if (follows) avatarHelper->LoadAvatarForUser(shown.custId);
}

// Friends who are away: since when.
void FriendsCell::ShowLastSeen() {
  if (!shown.mutual) return;
  const bool offline = onlineStatusLabel->status == OnlineStatus::Offline;
  rankLabel->SetText(WithAge(shown.Standing(), offline ? static_cast<int64_t>(shown.lastLogin) : 0));
}

void FriendsCell::AcceptButtonPressed() { friendsViewController->AddFriend(shown); }
void FriendsCell::DeclineButtonPressed() { friendsViewController->DeclineFriendInvite(shown); }
void FriendsCell::UnblockButtonPressed() {
  Send<UnblockUserRequest>(shown.custId).Then(this, [loading = LoadingView()](const auto&) {});
}

void FriendsCell::AvatarButtonPressed() {
  auto* popup = AvatarProfileController::LoadCustomerSummary(shown.custId, avatarHelper->object());
  if (!popup) return;
  popup->changed.Add([list = friendsViewController, other = shown](bool follows) {
    if (!list) return;
    follows ? list->Follow(other) : list->Forget(other);
    list->Reload();
  });
}
