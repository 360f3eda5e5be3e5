#pragma once
#include <map>

#include "engine/core/Tween.h"

class CollectingEffectController;
class ItemDisplayerV2;
class Text;

// The counters and bars that rewards fly into. They show what the player sees happen; the balances belong to
// the player's record.
class CurrencyContainerController : public Component {
 public:
  Ref<Object> collectingEffectParent;
  bool skipLabelsUpdate = false;  // the next change of the balances leaves the numbers alone

  // Things of that currency fly into its counter after the delay. False when there is nothing to see: a
  // layout has as many counters as it likes.
  bool Collect(const std::string& currency, int64_t amount, double delay = 0.4);
  ItemDisplayerV2& Counter(const std::string& currency);  // of one that has a counter

  // The bar of experience or season points, at once or over the seconds. Without a threshold that stays.
  void ShowProgress(const std::string& currency, float fill, double seconds, int64_t threshold);

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Place {
    Ref<ItemDisplayerV2> counter;
    Ref<CollectingEffectController> effect;
    Ref<Object> fill;  // only where there is a bar
    Ref<Text> threshold;
    Tween filling;
  };
  std::map<std::string, Place> places;  // by the name of the counter
  Place* Find(const std::string& currency);
  void ShowBalances();
};
