#include "matches/leagues/LeagueShields.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "matches/leagues/LeagueRecords.h"

namespace {
Registered<LeagueShields> registered;
}

void LeagueShields::Show(const LeagueTierDetail& tier, const LeagueStatusDetail& season) {
  object().DestroyChildren();
  const int64_t won = season.HasPassed(tier) ? tier.shieldThreshold
                      : season.IsIn(tier)    ? season.currentScore - tier.thresholdScore
                                             : 0;
  for (int64_t shield = 0; shield < tier.shieldThreshold; ++shield)
    Templates::Create<Image>("Leagues/LeagueShield", object())
        .SetSprite(shield < won ? "Leagues/shield" : "Leagues/empty shield");
}
