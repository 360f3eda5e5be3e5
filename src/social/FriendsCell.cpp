#include "social/FriendsCell.h"

#include "app/Localised.h"
#include "app/ShownName.h"
#include "app/TimerFormatting.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "social/FriendsController.h"
#include "social/friends/FriendRequests.h"
#include "social/profiles/AvatarProfileController.h"

namespace {
Registered<FriendsCell> registered;
}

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

void FriendsCell::SetData(FriendsController* list, const RWFriend& other) {
  const bool changed = shown.custId != other.custId;
  friendsViewController = list;
  shown = other;
  usernameLabel->SetText(ShownName(other.nickname));
  const bool waits = !other.mutual && !other.isSuggestedFriend && !other.isBlocked;
  rankLabel->SetText(Localised::Of(other.note.empty() ? other.rank : other.note));
  battleButton->SetActive(other.mutual);
  acceptButton->SetActive(waits && other.direction);
  declineButton->SetActive(waits);
  sendInviteButton->SetActive(other.isSuggestedFriend);
  unblockButton->SetActive(other.isBlocked);
  onlineStatusLabel->object().SetActive(other.mutual);
  if (changed) {
    onlineStatusLabel->SetText("");
  } else {
    ShowPresence(status);
  }
  if (active && changed) Follow(true);
}

void FriendsCell::Follow(bool inView) {
  if (presence) presence.Off(listener);
  presence = {};
  if (!inView || shown.custId.empty()) return;
  avatarHelper->LoadAvatarForUser(shown.custId);
  presence = PresenceOf(shown.custId);
  listener = presence.On(DataEvent::Value, this,
                         [this](const DataSnapshot& snapshot) { ShowPresence(StatusIn(snapshot)); });
}

DataReference FriendsCell::PresenceOf(const std::string& custId) {
  return Services::Current().database.Reference(
      fmt::format("cust_profiles/{}/onlineV2", EncodeAddressPart(custId)));
}

OnlineStatus FriendsCell::StatusIn(const DataSnapshot& presence) {
  const Json& status = presence.value;
  return status.is_number_integer() ? static_cast<OnlineStatus>(status.get<int>()) : OnlineStatus::Offline;
}

void FriendsCell::ShowPresence(OnlineStatus now) {
  status = now;
  const bool online = status == OnlineStatus::Online, offline = status == OnlineStatus::Offline;
  onlineStatusLabel->SetText(Localised::Of(online ? "Online" : offline ? "Offline" : "Busy") + " ·");
  onlineStatusLabel->color = Theme::Get().ColorOf(online    ? ThemeColour("good")
                                                  : offline ? ThemeColour("faint")
                                                            : "danger");
  // Who is away: since when.
  const int64_t away = world().clock.UtcNow() - static_cast<int64_t>(shown.lastLogin);
  if (shown.mutual)
    rankLabel->SetText(offline && shown.lastLogin > 0 ? TimerFormatting::GetAge(away / 1000)
                                                      : Localised::Of(shown.rank));
}

void FriendsCell::AcceptButtonPressed() { friendsViewController->AddFriend(shown); }
void FriendsCell::DeclineButtonPressed() { friendsViewController->DeclineFriendInvite(shown); }
void FriendsCell::UnblockButtonPressed() { Send<UnblockUserRequest>(shown.custId); }

void FriendsCell::AvatarButtonPressed() {
  if (auto* popup = AvatarProfileController::LoadCustomerSummary(shown.custId, avatarHelper->object()))
    popup->closed.Add([list = friendsViewController] {
      if (list) list->Reload();
    });
}
