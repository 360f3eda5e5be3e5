#pragma once
#include "account/OnlineStatus.h"
#include "engine/ui/CellPool.h"
#include "services/LiveDatabase.h"
#include "social/avatars/AvatarHelper.h"
#include "social/friends/RWFriend.h"

class FriendsController;
class Text;

// A player in the friends list, with what can be done about them. The avatar opens more.
class FriendsCell : public CellView {
 public:
  // Without a controller only for blocked players.
  void SetData(FriendsController* list, const RWFriend& other);
  void Follow(bool inView);  // picture and presence
  static DataReference PresenceOf(const std::string& custId);
  static OnlineStatus StatusIn(const DataSnapshot& presence);

  void Bind(Binder& bind) override;

 private:
  Ref<FriendsController> friendsViewController;
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> usernameLabel, rankLabel, onlineStatusLabel;
  Ref<Object> acceptButton, declineButton, sendInviteButton, battleButton, unblockButton;
  RWFriend shown;
  OnlineStatus status = OnlineStatus::Offline;
  DataReference presence;
  DataListenerId listener = 0;

  void ShowPresence(OnlineStatus now);
  void AcceptButtonPressed();
  void DeclineButtonPressed();
  void UnblockButtonPressed();
  void AvatarButtonPressed();
};
