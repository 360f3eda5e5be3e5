#include "home/UnlockTradesPanel.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/modes/GameModeController.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "trading/UnlockTradingPopupController.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<UnlockTradesPanel> registered;
}

void UnlockTradesPanel::OpenTrades() {
  const Customer& player = *Customer::Instance();
  if (player.HasUnlockedTrading()) return World::Current().scenes.Load("TradesScene");
  if (player.custProfile.level >= AppStaticData::Get().tradeUnlockLevel())
    return UnlockTradingPopupController::Open(&UnlockLeaguePopupController::OpenLeagues);
  CanvasOverlay::Instance()->Open<UnlockTradesPanel>("Home/UnlockTradesPanel");
}

void UnlockTradesPanel::Opened() {
  const int level = AppStaticData::Get().tradeUnlockLevel();
  const RWRank& goal = XPLevelRanksHelper::GetRWRankForLevel(level);
  const int64_t xp = Customer::Instance()->custProfile.xp, needed = std::max<int64_t>(goal.xp_threshold, 1);
  Tell(Localised::Of("Reach [Name] rank to unlock", level),
       fmt::format("{}/{} XP", Numbers::Grouped(xp), Numbers::Grouped(needed)),
       static_cast<float>(xp) / static_cast<float>(needed), 1);
}

void UnlockTradesPanel::GoThere() { GameModeController::OpenLast(); }
