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
  static inline Event<> collectingEffectDelegate;  // the last item of any such effect has arrived

  double emissionRate = 0.08;  // seconds between two items
  int multiplier = 1;          // what each item adds to the counter
  Ref<Object> source;          // else they start at this object
  Ref<ItemDisplayerV2> displayer;
  std::string arrivalSound = "Collect";

  // With `suppressTextUpdate` the counter keeps its number.
  void CollectItem(int quantity, bool suppressTextUpdate = false, double startDelay = 0);

  void Bind(Binder& bind) override;

 private:
  void Send(bool suppressTextUpdate);
  void Arrive(Object& item, bool suppressTextUpdate);

  Ref<Object> itemTemplate;
  Ref<Particles> sparkle;
  int underWay = 0;
};
