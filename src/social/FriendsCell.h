#pragma once
#include "engine/ui/CellPool.h"
#include "social/avatars/AvatarHelper.h"
#include "social/friends/RWFriend.h"

class FriendsController;
class OnlineStatusLabel;
class Text;

// A player in the friends list, with what can be done about them. The avatar opens more.
class FriendsCell : public CellView {
 public:
  // Without a controller only for blocked players.
  void SetData(FriendsController* list, const RWFriend& other);
  void Follow(bool inView);  // picture and presence

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<FriendsController> friendsViewController;
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> usernameLabel, rankLabel;
  Ref<OnlineStatusLabel> onlineStatusLabel;
  Ref<Object> acceptButton, declineButton, sendInviteButton, battleButton, unblockButton;
  RWFriend shown;

  void ShowLastSeen();
  void AcceptButtonPressed();
  void DeclineButtonPressed();
  void UnblockButtonPressed();
  void AvatarButtonPressed();
};
