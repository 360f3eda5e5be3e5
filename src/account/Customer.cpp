#include "account/Customer.h"

#include "account/AccountMails.h"
#include "account/Currency.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"
#include "services/Services.h"

namespace {

Preferences& DevicePreferences() { return Services::Current().preferences; }

}  // namespace

Customer::Customer(std::string firebaseUID) : firebaseUID(std::move(firebaseUID)) {
  World::Current().Get<Ref<Customer>>() = this;
}

Customer* Customer::Instance() {
  return World::Exists() ? World::Current().Get<Ref<Customer>>().Get() : nullptr;
}

std::string Customer::ShownNickname() const {
  return givenNickname ? *givenNickname : Localised::Of("Guest");
}

void Customer::SetNickname(std::string nickname) {
  givenNickname = std::move(nickname);
  nicknameChanged();
}

void Customer::UpdateBalances(const Json& balances) {
  for (const auto& [currency, name, balance, counter] : Currency::All()) {
    const Json* amount = balance ? FindMember(balances, currency) : nullptr;
    if (!amount) continue;
    if (amount->is_object()) {  // trade tokens fill up to a maximum
      tradeTokensMax = ValueOr(*amount, "max", tradeTokensMax);
      this->*balance = ValueOr(*amount, "balance", this->*balance);
    } else {
      this->*balance = ValueOr(balances, currency, this->*balance);
    }
  }
  currencyUpdated();
}

void Customer::Take(const PlayerStatus& status) {
  leveledUp = status.reward.level;
  tradeBanEndTimestamp = status.tradeBanEndTimestamp;
  proTrader = status.proTrader;
  proTraderTime = status.proTraderTime;
  const auto isSet = [&](const char* flag) {
    const bool* set = status.flags.Find(flag);
    return set && *set;
  };
  interstitialsEnabled = isSet("INTERSTITIALS_ENABLED");
  doubleRewards = isSet("DOUBLE_REWARDS");
  CheckProTraderStatus();
}

void Customer::CheckProTraderStatus() {
  if (World::Current().clock.UtcNow() >= proTraderTime) proTrader = false;
}

bool Customer::HasUnlockedTrading() const {
  if (!AccountMails::AreAnswered(*this)) return false;  // nor has a guest
  const std::string unlocked = custId + "trades_unlocked";
  if (custProfile.level >= AppStaticData::Get().tradeUnlockLevel()) DevicePreferences().SetInt(unlocked, 1);
  return DevicePreferences().GetInt(unlocked) == 1 && !IsBeginner();
}

bool Customer::EligibleForInterstitials() const {
  return AppStaticData::Get().interstitialOverride ||
         (RemoteConfigVariablesManager::GetBoolVariable("showInterstitials") && interstitialsEnabled);
}

bool Customer::ShouldShowInterstitial() const {
  const int64_t pause = RemoteConfigVariablesManager::GetIntVariable("interstitialTimeoutMins") * 60'000LL;
  return EligibleForInterstitials() && lastShownInterstitial + pause < World::Current().clock.UtcNow();
}

std::string Customer::SelectedDeckKey() const {
  return DevicePreferences().GetText(custId + "_selected_deck");
}
void Customer::SetSelectedDeckKey(const std::string& key) {
  DevicePreferences().SetText(custId + "_selected_deck", key);
}

std::string Customer::SelectedTauntCategoryKey() const {
  return DevicePreferences().GetText(custId + "_taunt_category", "Classic");
}
void Customer::SetSelectedTauntCategoryKey(const std::string& key) {
  DevicePreferences().SetText(custId + "_taunt_category", key);
}
