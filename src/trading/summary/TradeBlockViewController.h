#pragma once
#include "engine/core/Answer.h"
#include "trading/TradeRecords.h"
#include "ui/popups/Popup.h"

class Text;
class TradeBalanceMeter;

// Stops an offer that hardly anybody would accept: the scales show why. It leads back to the cards, or on to
// whoever is meant to have a present.
class TradeBlockViewController : public Popup {
 public:
  static Answer<bool> AskToSend(const TradeIndex& verdict);
  void Bind(Binder& bind) override;
  void Hidden() override { sends(false); }

 private:
  Answer<bool> sends;
  Ref<TradeBalanceMeter> balanceMeter;
  Ref<Text> descriptionLabel;
};
