#pragma once
#include "engine/core/Object.h"
#include "trading/TradeRecords.h"

class ImageGreyscaler;

// The scales between both sides of an offer. The backend says how it stands.
class TradeBalanceMeter : public Component {
 public:
  Event<> weighed;
  std::optional<TradeIndex> index;  // of the cards asked about last, once it is known
  bool weighing = false;            // the answer about them is on its way

  // Grey until there is a verdict.
  void GetTradeBalance(const TradeCards& get, const TradeCards& give);
  void SwingTo(const TradeIndex& known);
  void Show(const TradeIndex& known);  // at once
  std::string Verdict() const;         // in the player's language

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Object> dial;
  Ref<ImageGreyscaler> greyscaler;
  std::pair<TradeCards, TradeCards> asked;  // about which cards; answers about others are late
  void ShowNone();
  void Point(int64_t zone);
};
