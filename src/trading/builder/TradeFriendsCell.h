#pragma once
#include "engine/ui/CellPool.h"
#include "social/friends/RWFriend.h"

class AvatarHelper;
class Text;
class TradeSelectFriend;

// A friend to trade with.
class TradeFriendsCell : public CellView {
 public:
  void SetData(TradeSelectFriend& list, const RWFriend& other);
  void Bind(Binder& bind) override;

 private:
  Ref<TradeSelectFriend> tradeSelectFriendView;
  Ref<AvatarHelper> avatar;
  Ref<Text> usernameLabel, rankLabel;
  RWFriend shown;
  void FriendCellSelected();
};
