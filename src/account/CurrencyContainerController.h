#pragma once
#include <functional>
#include <map>

#include "engine/core/Tween.h"

class CollectingEffectController;
class ItemDisplayerV2;
class Text;
struct TrackProgress;

// The counters and bars that rewards fly into. They show what the player sees happen; the balances belong to
// the player's record.
class CurrencyContainerController : public Component {
 public:
  Ref<Object> collectingEffectParent;
  // While it doesn't, the numbers change only by what flies in.
  std::function<bool()> followsBalances = [] { return true; };

  // Things of that currency fly into its counter after the delay. False when there is nothing to see: a
  // layout has as many counters as it likes.
  bool Collect(const std::string& currency, int64_t amount, double delay = 0.4);
  ItemDisplayerV2& Counter(const std::string& currency);  // of one that has a counter

  // The way from the last reward or level to the next one, at once or over the seconds: of experience or
  // season points. The counter tells them in all.
  void ShowProgress(const std::string& currency, const TrackProgress& progress, double seconds);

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
    int64_t goal = 0;      // of the bar
    float part = 0;        // that is to be filled
    bool reaches = false;  // on its way to a goal before
  };
  std::map<std::string, Place> places;  // by the name of the counter
  Place* Find(const std::string& currency);
  void ShowBalances();
  static void MoveBar(Place& place, bool reached, double seconds);
};
