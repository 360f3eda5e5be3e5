#pragma once
#include "social/friends/RWFriend.h"
#include "social/sharing/SharedPicture.h"
#include "trading/TradeRecords.h"

class AvatarHelper;
class Text;
class TradeBalanceMeter;

// What two players swap.
class ShareTradeController : public SharedPicture {
 public:
  // How fair it is, if that is known. A bad trade is shown without a judgement.
  void Show(const RWFriend& other, const TradeCards& gets, const TradeCards& gives,
            const std::optional<TradeIndex>& index);
  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> ownAvatar, otherAvatar;
  Ref<Text> ownNameLabel, userNameLabel, verdictLabel;
  Ref<Object> getCards, giveCards, verdict;
  Ref<TradeBalanceMeter> tradeBalanceMeter;
};
