#pragma once
#include "engine/core/Timer.h"
#include "engine/ui/CellPool.h"
#include "trading/TradeRecords.h"

class AvatarHelper;
class CanvasGroup;
class CardManagerView;
class Image;
class Text;

// An offer in a list: what comes, what goes, with whom, and for how long or how it ended.
class TradeCell : public CellView {
 public:
  Event<const RWListing&> pressed;
  void SetData(const RWListing& trade);
  void Bind(Binder& bind) override;

 private:
  RWListing listing;
  Timer ticking;
  Ref<AvatarHelper> avatar;
  Ref<Text> usernameLabel, countdownLabel;
  Ref<Image> sign;
  Ref<CanvasGroup> whole;
  Ref<Object> open;
  std::vector<Ref<CardManagerView>> getCards, giveCards;

  void ShowState();
  void Pressed() { pressed(listing); }
};
