#pragma once
#include "engine/ui/CellPool.h"
#include "social/friends/RWFriend.h"

class AvatarHelper;
class OnlineStatusLabel;
class Text;
class TradeSelectFriend;

// A friend to trade with.
class TradeFriendsCell : public CellView {
 public:
  void SetData(TradeSelectFriend& list, const RWFriend& other);
  void Bind(Binder& bind) override;
  void OnDisable() override;

 private:
  Ref<TradeSelectFriend> tradeSelectFriendView;
  Ref<AvatarHelper> avatar;
  Ref<Text> usernameLabel, rankLabel;
  Ref<OnlineStatusLabel> onlineStatusLabel;
  RWFriend shown;
  void FriendCellSelected();
};
