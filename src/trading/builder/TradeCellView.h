#pragma once
#include <array>

#include "engine/core/Object.h"
#include "trading/TradeRecords.h"

class DeckSelectedCardCell;

// The four places of one side of an offer. Cards pop in and out of them; a tap on one takes it out again.
class TradeCellView : public Component {
 public:
  static constexpr size_t NumberOfSlots = RWListing::mostCards;
  using Slots = std::array<int, NumberOfSlots>;  // card model ids; 0: an empty place

  Event<int> pressed;    // a filled place
  Ref<Object> zoomView;  // where a card grows when it is held
  void Show(const Slots& cards, bool animated);
  void FlyIn(size_t slot, const Rect& from);  // the card that has just come into it, from the list

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  std::vector<Ref<DeckSelectedCardCell>> places;
  Slots shown{};
};
