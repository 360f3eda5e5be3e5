#include "account/CurrencyContainerController.h"

#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ItemDisplayerV2.h"

namespace {
Registered<CurrencyContainerController> registered;

void Collect(CollectingEffectController& effect, int multiplier, int quantity, double delay) {
  if (multiplier <= 0) return;
  effect.multiplier = multiplier;
  effect.CollectItem(quantity / multiplier, false, delay);
}
}  // namespace

void CurrencyContainerController::Bind(Binder& bind) {
  bind("xp", xpItemDisplayer)("coins", coinItemDisplayer)("gems", gemItemDisplayer);
  bind("trades", tradeItemDisplayer)("generators", genTotalItemDisplayer)("seasonPoints", bpItemDisplayer);
  bind("effects", collectingEffectParent);
  bind("xpEffect", xpCollect)("coinEffect", coinCollect)("gemEffect", gemCollect);
  bind("tradeEffect", tradeCollect)("seasonEffect", bpCollect)("generatorEffect", generatorCollect);
  bind("xpFill", xpBar.fill)("xpThreshold", xpBar.threshold);
  bind("seasonFill", bpBar.fill)("seasonThreshold", bpBar.threshold);
}

void CurrencyContainerController::OnEnable() {
  xpCollect->displayer = xpItemDisplayer;
  coinCollect->displayer = coinItemDisplayer;
  gemCollect->displayer = gemItemDisplayer;
  tradeCollect->displayer = tradeItemDisplayer;
  bpCollect->displayer = bpItemDisplayer;
  generatorCollect->displayer = genTotalItemDisplayer;
  if (Customer* customer = Customer::Instance()) {
    customer->currencyUpdated.Add(this, &CurrencyContainerController::ShowBalances);
    ShowBalances();
  }
}

void CurrencyContainerController::OnDisable() {
  if (Customer* customer = Customer::Instance()) customer->currencyUpdated.RemoveOwner(this);
}

void CurrencyContainerController::ShowBalances() {
  if (std::exchange(skipLabelsUpdate, false)) return;
  const Customer& customer = *Customer::Instance();
  coinItemDisplayer->SetQuantity(customer.coinCount);
  gemItemDisplayer->SetQuantity(customer.gemCount);
  tradeItemDisplayer->SetQuantity(customer.tradeTokens);
  bpItemDisplayer->SetQuantity(customer.battlePassPoints);
  genTotalItemDisplayer->SetQuantity(customer.basicGeneratorCount + customer.fastGeneratorCount +
                                     customer.veryFastGeneratorCount + customer.instantGeneratorCount);
}

void CurrencyContainerController::CollectXp(int multiplier, int quantity, double delay) {
  Collect(*xpCollect, multiplier, quantity, delay);
}
void CurrencyContainerController::CollectCoins(int multiplier, int quantity, double delay) {
  Collect(*coinCollect, multiplier, quantity, delay);
}
void CurrencyContainerController::CollectGems(int multiplier, int quantity, double delay) {
  Collect(*gemCollect, multiplier, quantity, delay);
}
void CurrencyContainerController::CollectTrades(int multiplier, int quantity, double delay) {
  Collect(*tradeCollect, multiplier, quantity, delay);
}
void CurrencyContainerController::CollectBP(int multiplier, int quantity, double delay) {
  Collect(*bpCollect, multiplier, quantity, delay);
}
void CurrencyContainerController::CollectGenerators(int multiplier, int quantity, double delay) {
  Collect(*generatorCollect, multiplier, quantity, delay);
}

void CurrencyContainerController::Bar::Update(float part, double seconds) {
  const Vec2 end{std::clamp(part, 0.0f, 1.0f), 1};
  filling.Kill();
  if (seconds > 0) {
    filling = TweenTo(fill, Property::AnchorMax, end, seconds);
  } else {
    fill->rect.SetAnchors(fill->rect.AnchorMin(), end);
  }
}

void CurrencyContainerController::UpdateXpProgressBar(float fill, double seconds, int amount, int threshold) {
  xpBar.Update(fill, seconds);
  xpItemDisplayer->SetQuantity(amount);
  xpBar.threshold->SetText(fmt::format("/{}", threshold));
}

void CurrencyContainerController::UpdateBpProgressBar(float fill, double seconds, int amount, int threshold) {
  bpBar.Update(fill, seconds);
  bpItemDisplayer->SetQuantity(amount);
  if (threshold != 0) UpdateBpProgressBarThresholdText(threshold);
}

void CurrencyContainerController::UpdateBpProgressBarThresholdText(int total) {
  bpBar.threshold->SetText(fmt::format("/{}", total));
}
