#pragma once
#include "engine/core/Tween.h"

class CollectingEffectController;
class ItemDisplayerV2;
class Text;

// The counters and bars that rewards fly into. They show what the player sees happen; the balances belong to
// the player's record.
class CurrencyContainerController : public Component {
 public:
  Ref<ItemDisplayerV2> xpItemDisplayer, coinItemDisplayer, gemItemDisplayer, tradeItemDisplayer,
      genTotalItemDisplayer, bpItemDisplayer;
  Ref<Object> collectingEffectParent;
  bool skipLabelsUpdate = false;  // the next change of the balances leaves the numbers alone

  // Fly quantity / multiplier items, each worth the multiplier, after the delay.
  void CollectXp(int multiplier, int quantity, double delay);
  void CollectCoins(int multiplier, int quantity, double delay);
  void CollectGems(int multiplier, int quantity, double delay);
  void CollectTrades(int multiplier, int quantity, double delay);
  void CollectBP(int multiplier, int quantity, double delay);
  void CollectGenerators(int multiplier, int quantity, double delay);

  // At once, or over the seconds. The season pass shows only the amount when the threshold is 0.
  void UpdateXpProgressBar(float fill, double seconds, int amount, int threshold);
  void UpdateBpProgressBar(float fill, double seconds, int amount, int threshold);
  void UpdateBpProgressBarThresholdText(int total);

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Bar {
    Ref<Object> fill;
    Ref<Text> threshold;
    Tween filling;
    void Update(float part, double seconds);
  };
  void ShowBalances();

  Ref<CollectingEffectController> xpCollect, coinCollect, gemCollect, tradeCollect, bpCollect,
      generatorCollect;
  Bar xpBar, bpBar;
};
