#include "trading/builder/TradeFriendsCell.h"

#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/avatars/AvatarHelper.h"
#include "social/friends/OnlineStatusLabel.h"
#include "trading/builder/TradeSelectFriend.h"

namespace {
Registered<TradeFriendsCell> registered;
}

void TradeFriendsCell::Bind(Binder& bind) {
  bind("avatar", avatar)("usernameLabel", usernameLabel)("rankLabel", rankLabel);
  bind("onlineStatusLabel", onlineStatusLabel);
  bind.Action("FriendCellSelected", &TradeFriendsCell::FriendCellSelected);
}

void TradeFriendsCell::SetData(TradeSelectFriend& list, const RWFriend& other) {
  tradeSelectFriendView = list;
  if (shown.custId != other.custId) {
    avatar->LoadAvatarForUser(other.custId);
    onlineStatusLabel->Follow(other.custId);
  }
  shown = other;
  usernameLabel->SetText(ShownName(other.nickname));
  rankLabel->SetText(other.Standing());
}

void TradeFriendsCell::OnDisable() {
  if (onlineStatusLabel) onlineStatusLabel->Follow("");
  shown = {};
}

void TradeFriendsCell::FriendCellSelected() { tradeSelectFriendView->FriendSelectedForTrade(shown); }
