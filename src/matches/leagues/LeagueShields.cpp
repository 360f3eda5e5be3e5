#include "matches/leagues/LeagueShields.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "matches/leagues/LeagueRecords.h"

namespace {
Registered<LeagueShields> registered;
}

void LeagueShields::Show(const LeagueTierDetail& tier, const LeagueStatusDetail& season) {
  const int64_t won = season.HasPassed(tier) ? tier.shieldThreshold
                      : season.IsIn(tier)    ? season.currentScore - tier.thresholdScore
                                             : 0;
  Show(won, tier.shieldThreshold, season.HasPassed(tier) ? "Leagues/passed shield" : wonShield);
}

void LeagueShields::Show(int64_t won, int64_t all, const char* wonSprite) {
  object().DestroyChildren();
  for (int64_t shield = 0; shield < all; ++shield)
    Templates::Create<Image>("Leagues/LeagueShield", object())
        .SetSprite(shield < won ? wonSprite : "Leagues/empty shield");
}
