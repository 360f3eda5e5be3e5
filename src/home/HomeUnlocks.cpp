#include "home/HomeUnlocks.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "crafting/CraftingLockView.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "services/Services.h"

namespace {
constexpr HomeUnlock unlocks[] = {
    {"leaguesButton", &UnlockLeaguePopupController::IsOpen, [] { return 0; }},
    {"tradeButton", [](const Customer& player) { return player.HasUnlockedTrading(); },
     [] { return AppStaticData::Get().tradeUnlockLevel(); }},
    {"craftingButton", [](const Customer&) { return CraftingLockView::IsOpen(); }, [] { return 0; }},
};
}  // namespace

const HomeUnlock* HomeUnlock::Find(std::string_view button) {
  const auto found = std::ranges::find(unlocks, button, &HomeUnlock::button);
  return found == std::end(unlocks) ? nullptr : found;
}

bool HomeUnlock::HasJustOpened(const Customer& player) const {
  Preferences& device = Services::Current().preferences;
  const std::string wasClosed = player.custId + "_closed_" + button;
  const bool known = device.Has(wasClosed), open = isOpen(player);
  if (open && known) device.Delete(wasClosed);
  if (!open && !known) device.SetInt(wasClosed, 1);
  return open && known;
}
