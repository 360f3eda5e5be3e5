#include "account/CurrencyContainerController.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ItemDisplayerV2.h"
#include "ui/track/TrackProgress.h"

namespace {

Registered<CurrencyContainerController> registered;

// What one flying coin stands for.
int64_t WorthOfOne(int64_t amount) {
  constexpr std::pair<int, int> steps[] = {{10, 1}, {100, 5}, {1000, 10}, {5000, 50}, {10000, 100}};
  for (const auto& [most, worth] : steps) {
    if (amount <= most) return worth;
  }
  return amount / 100;
}

}  // namespace

void CurrencyContainerController::Bind(Binder& bind) {
  bind("effects", collectingEffectParent);
  for (const Currency& currency : Currency::All()) {
    if (!currency.counter) continue;
    const std::string name = currency.counter;
    Place place;
    bind.Optional(name.c_str(), place.counter);
    if (!place.counter) continue;
    bind((name + "Effect").c_str(), place.effect);
    bind.Optional((name + "Fill").c_str(), place.fill);
    bind.Optional((name + "Threshold").c_str(), place.threshold);
    places[name] = place;
  }
}

void CurrencyContainerController::OnEnable() {
  for (auto& [name, place] : places) place.effect->displayer = place.counter;
  if (Customer* customer = Customer::Instance()) {
    customer->currencyUpdated.Add(this, &CurrencyContainerController::ShowBalances);
    ShowBalances();
  }
}

void CurrencyContainerController::OnDisable() {
  if (Customer* customer = Customer::Instance()) customer->currencyUpdated.RemoveOwner(this);
}

void CurrencyContainerController::ShowBalances() {
  if (!followsBalances()) return;
  std::map<std::string, int64_t> sums;
  for (const Currency& currency : Currency::All()) {
    if (currency.counter && currency.balance)
      sums[currency.counter] += Customer::Instance()->*currency.balance;
  }
  for (auto& [name, place] : places)
    if (sums.contains(name)) place.counter->SetQuantity(sums[name]);
}

CurrencyContainerController::Place* CurrencyContainerController::Find(const std::string& currency) {
  const Currency* found = Currency::Find(currency);
  const auto place = found && found->counter ? places.find(found->counter) : places.end();
  return place == places.end() ? nullptr : &place->second;
}

ItemDisplayerV2& CurrencyContainerController::Counter(const std::string& currency) {
  return *Find(currency)->counter;
}

bool CurrencyContainerController::Collect(const std::string& currency, int64_t amount, double delay) {
  Place* place = Find(currency);
  if (!place || amount <= 0) return false;
  const int64_t worth = WorthOfOne(amount);
  place->effect->multiplier = static_cast<int>(worth);
  place->effect->CollectItem(static_cast<int>(amount / worth), false, delay);
  if (amount % worth) place->counter->AddItem(amount % worth);  // what no item carries
  return true;
}

void CurrencyContainerController::ShowProgress(const std::string& currency, const TrackProgress& progress,
                                               double seconds) {
  Place& place = *Find(currency);
  const int64_t goal = std::exchange(place.goal, progress.next);
  place.part = progress.Fill();
  MoveBar(place, goal && goal < progress.next, seconds);
  place.threshold->SetText(progress.next ? "/" + Numbers::Grouped(progress.next) : "");
}

// A goal that is reached is seen so, before the bar begins anew.
void CurrencyContainerController::MoveBar(Place& place, bool reached, double seconds) {
  const auto set = [&place](float part) {
    place.fill->rect.SetAnchors(place.fill->rect.AnchorMin(), {part, 1});
  };
  const auto fillTo = [&place, seconds](float part) {
    return place.filling = TweenTo(place.fill, Property::AnchorMax, Vec2{part, 1}, seconds);
  };
  if (seconds > 0 && place.reaches && place.filling.Alive()) return;  // and goes on from there
  place.filling.Kill();
  place.reaches = reached && seconds > 0;
  if (seconds <= 0) return set(place.part);
  if (!place.reaches) return void(fillTo(place.part));
  fillTo(1).OnComplete([&place, set, fillTo] {
    place.reaches = false;
    set(0);
    fillTo(place.part);
  });
}
