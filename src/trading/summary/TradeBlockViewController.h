#pragma once
#include "trading/TradeRecords.h"
#include "ui/popups/Popup.h"

class Text;
class TradeBalanceMeter;

// Stops an offer that hardly anybody would accept: the scales show why, and the only way on is back to the
// cards.
class TradeBlockViewController : public Popup {
 public:
  static TradeBlockViewController& Open(const TradeCards& get, const TradeCards& give,
                                        const TradeIndex& verdict);
  void Bind(Binder& bind) override;

 private:
  Ref<TradeBalanceMeter> balanceMeter;
  Ref<Text> descriptionLabel;
};
