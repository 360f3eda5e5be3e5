#include "home/HomeUnlocks.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "home/UnlockLeaguePopupController.h"
#include "services/Services.h"
#include "trading/UnlockTradingPopupController.h"

namespace {

constexpr HomeUnlock unlocks[] = {
    {.name = "leaguesButton",
     .title = "Leagues",
     .joy = "Climb from tier to tier against players of your strength, and win the season's pack.",
     .picture = "Leagues/Gold",
     .isOpen = &UnlockLeaguePopupController::IsOpen,
     .level = [] { return 0; },
     .enter = &UnlockLeaguePopupController::OpenLeagues},
    {.name = "tradeButton",
     .title = "Trades",
     .joy = "Swap your spare cards for those you are missing.",
     .picture = "Home/Trades",
     .isOpen = [](const Customer& player) { return player.HasUnlockedTrading(); },
     .level = [] { return AppStaticData::Get().tradeUnlockLevel(); },
     .enter = &UnlockTradingPopupController::OpenTrades},
};

}  // namespace

std::span<const HomeUnlock> HomeUnlock::All() { return unlocks; }

const HomeUnlock* HomeUnlock::Find(std::string_view name) {
  const auto found = std::ranges::find(unlocks, name, &HomeUnlock::name);
  return found == std::end(unlocks) ? nullptr : found;
}

const HomeUnlock* HomeUnlock::TakeNew(const Customer& player) {
  Preferences& device = Services::Current().preferences;
  for (const HomeUnlock& unlock : unlocks) {
    const std::string wasClosed = player.custId + "_closed_" + unlock.name;
    if (!unlock.isOpen(player)) {
      device.SetInt(wasClosed, 1);
    } else if (device.Has(wasClosed)) {
      device.Delete(wasClosed);
      return &unlock;
    }
  }
  return nullptr;
}
