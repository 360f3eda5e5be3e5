#include "battle/view/end/TrophiesGroup.h"

#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<TrophiesGroup> registered;
}

void TrophiesGroup::Bind(Binder& bind) { bind("trophies", row)("superTrophyLabel", superTrophyLabel); }

void TrophiesGroup::MakeTrophies(int64_t count, int64_t filled) {
  constexpr int64_t most = 20;  // that fit
  row->DestroyChildren();
  trophies.clear();
  for (int64_t i = 0; i < std::min(count, most); i++) {
    trophies.emplace_back(&Templates::Create<TrophyGroupTrophy>("Outro/Trophy", *row));
    trophies.back()->SetFilled(i < filled);
  }
}

void TrophiesGroup::SetTrophies(int64_t currentScore, const LeagueStatusTier& thisTier,
                                const std::optional<LeagueStatusTier>& nextTier) {
  isDragon = !nextTier || nextTier->thresholdScore == 0;
  currentValue = std::max<int64_t>(currentScore - thisTier.thresholdScore, 0);
  superTrophyLabel->SetText(isDragon ? fmt::format("+{}", currentValue) : "");
  if (isDragon) return MakeTrophies(1, 1);
  const int64_t places = nextTier->thresholdScore - thisTier.thresholdScore;
  currentValue = std::min(currentValue, places);
  MakeTrophies(places, currentValue);
}

Routine TrophiesGroup::ChangeTrophies(int64_t newValue, double delay) {
  constexpr double eachAfter = 0.09;
  co_await Seconds(delay);
  const int64_t had = std::exchange(currentValue, newValue);
  if (isDragon) {
    superTrophyLabel->SetText(fmt::format("+{}", std::max<int64_t>(newValue, 0)));
    newValue > had ? trophies[0]->PlayTrophyWonAnimation(0) : trophies[0]->PlayTrophyPopAnimation(0);
    if (newValue >= had) co_return;
    trophies[0]->PlayTrophyLostAnimationAfterDelay();
    if (newValue > 0) trophies[0]->PlayTrophyPopAnimation(2.2);  // there are more
    co_return;
  }
  for (int64_t i = 0; i < std::min<int64_t>(std::max(newValue, had), std::ssize(trophies)); i++) {
    TrophyGroupTrophy& trophy = *trophies[static_cast<size_t>(i)];
    const double turn = static_cast<double>(i) * eachAfter;
    i < had ? trophy.PlayTrophyPopAnimation(turn) : trophy.PlayTrophyWonAnimation(turn);
    if (i >= newValue) trophy.PlayTrophyLostAnimationAfterDelay();
  }
}
