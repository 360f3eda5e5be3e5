#pragma once
#include "engine/core/Event.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"

class ItemDisplayerV2;
class Particles;

// Items that burst out of one place and fly into a counter, one after another. The layout gives the item (a
// hidden part named "item") and, unless the code sets them, where they come from and which counter takes
// them.
class CollectingEffectController : public Component {
 public:
  static inline Event<> collectingEffectDelegate;  // the last item of a call has arrived

  double emissionRate = 0.08;  // seconds between two items
  int multiplier = 1;          // what each item adds to the counter; counts for the calls that follow
  Ref<Object> source;          // else they start at this object
  Ref<ItemDisplayerV2> displayer;
  std::string arrivalSound = "Collect";

  // With `suppressTextUpdate` the counter keeps its number.
  void CollectItem(int quantity, bool suppressTextUpdate = false, double startDelay = 0);

  void Bind(Binder& bind) override;

 private:
  // What one call sends; others may be on their way to the same counter.
  struct Flight {
    int left;
    int multiplier;
    bool suppressTextUpdate;
  };
  void Send(const std::shared_ptr<Flight>& flight);
  void Arrive(Object& item, Flight& flight);

  Ref<Object> itemTemplate;
  Ref<Particles> sparkle;
};
