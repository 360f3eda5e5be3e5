#include "matches/modes/UnlockLeaguePopupController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/modes/GameModeController.h"
#include "onboarding/GameIntroController.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<UnlockLeaguePopupController> registered;

// One match for everybody; the operator may ask single players for wins.
struct Goal {
  int wins = 0;
  explicit Goal(const Customer& player) {
    const auto isSet = [&](const char* flag) {
      const Json* value = player.prefs.leagueOnboarding.Find(flag);
      return value && *value == true;
    };
    if (isSet("play_games_to_unlock_leagues")) wins = isSet("play_10_games") ? 10 : 5;
  }
  int Needed() const { return wins > 0 ? wins : 1; }
  int Done(const Customer& player) const { return wins > 0 ? player.gameWins : player.gamesPlayed; }
};

}  // namespace

bool UnlockLeaguePopupController::IsOpen(const Customer& player) {
  const Goal goal(player);
  return goal.Done(player) >= goal.Needed() || player.leagueGamesPlayed > 0;
}

void UnlockLeaguePopupController::OpenLeagues() {
  if (GameIntroController::TeachesFirst()) return;
  if (IsOpen(*Customer::Instance())) return GameModeController::Open(GameStaticData::GameType::LEAGUE);
  CanvasOverlay::Instance()->Open<UnlockLeaguePopupController>("Home/UnlockLeaguePopup");
}

void UnlockLeaguePopupController::Opened() {
  const Customer& player = *Customer::Instance();
  const Goal goal(player);
  const int done = goal.Done(player), left = goal.Needed() - done;
  Tell(goal.wins == 0 ? Localised::Of("COMPLETE THE TUTORIAL GAME")
                      : Localised::Count(left, "WIN [NUMBER] CASUAL GAME", "WIN [NUMBER] CASUAL GAMES"),
       fmt::format("{}/{}", done, goal.Needed()),
       static_cast<float>(done) / static_cast<float>(goal.Needed()));
}

void UnlockLeaguePopupController::GoThere() {
  if (!GameIntroController::TeachesFirst()) GameModeController::Open(GameStaticData::GameType::CASUAL);
}
