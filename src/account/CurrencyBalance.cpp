#include "account/CurrencyBalance.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

Registered<CurrencyBalance> registered;

}  // namespace

std::string CurrencyBalance::Format(int64_t amount) {
  if (amount >= 1'000'000) return Numbers::Decimal(static_cast<double>(amount / 100'000) / 10, 1) + "M";
  return Numbers::Grouped(amount);
}

void CurrencyBalance::Bind(Binder& bind) {
  bind("label", label)("icon", icon).Value("currency", currency);
  icon->SetSprite("Currency/" + currency);
}

void CurrencyBalance::OnEnable() {
  if (Customer* customer = Customer::Instance())
    customer->currencyUpdated.Add(this, [this] { Refresh(true); });
  LocalisationManager::Get().languageChanged.Add(this, [this] { Refresh(false); });
  Refresh(false);
}

void CurrencyBalance::OnDisable() {
  if (Customer* customer = Customer::Instance()) customer->currencyUpdated.RemoveOwner(this);
  LocalisationManager::Get().languageChanged.RemoveOwner(this);
}

void CurrencyBalance::Refresh(bool counts) {
  const Customer* customer = Customer::Instance();
  if (!customer) return;
  const Currency* known = Currency::Find(currency);
  if (!known || !known->balance) return;
  const int64_t before = std::exchange(balance, customer->*known->balance);
  if (counts && balance == before) return;  // others have changed
  counting.Kill();
  if (!counts) return Show(balance);
  counting = TweenValue(this, shown, balance, 0.6, [this](int64_t now) { Show(now); });
  Punch(icon, Property::Scale, 0.25f, 0.4, 6);
}

void CurrencyBalance::Show(int64_t amount) {
  shown = amount;
  label->SetText(Format(amount));
}
