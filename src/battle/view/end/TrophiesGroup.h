#pragma once
#include <optional>

#include "battle/view/end/TrophyGroupTrophy.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueRecords.h"

// The way through a league's tier: a place for each point up to the next tier, filled as far as the player
// has come. Nothing lies above the top tier; it has one great trophy that counts.
class TrophiesGroup : public Component {
 public:
  void SetTrophies(int64_t currentScore, const LeagueStatusTier& thisTier,
                   const std::optional<LeagueStatusTier>& nextTier);
  // Shows what a match has changed. The new value counts from where the tier begins.
  Routine ChangeTrophies(int64_t newValue, double delay);

  void Bind(Binder& bind) override;

 private:
  std::vector<Ref<TrophyGroupTrophy>> trophies;
  int64_t currentValue = 0;  // points in this tier
  bool isDragon = false;     // the top tier
  Ref<Object> row;
  Ref<Text> superTrophyLabel;

  void MakeTrophies(int64_t count, int64_t filled);
};
