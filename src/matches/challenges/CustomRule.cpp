#include "matches/challenges/CustomRule.h"

#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/db/DatabaseManager.h"

namespace {

const std::vector<int> fives = {5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60, 65, 70, 75, 80};

const CustomRule kinds[] = {
    {"Rounds",
     "[NUMBER] - Round",
     "[NUMBER] - Rounds",
     "5 - Rounds",
     " - Round",
     " - Rounds",
     {1, 3, 5},
     false},
    {"Turns",
     "[NUMBER] - Turn",
     "[NUMBER] - Turns",
     "3 - Turns",
     " - Turn",
     " - Turns",
     {1, 2, 3, 4, 5, 6, 7, 8, 9},
     false},
    {"Starting Energy", "[NUMBER] - Starting", "[NUMBER] - Starting", "Select Starting", " - Energy",
     " - Energy", fives, true},
    {"Minimum Energy", "[NUMBER] - Min", "[NUMBER] - Min", "Select Min", " - Minimum", " - Minimum", fives,
     true},
    {"Maximum Energy", "[NUMBER] - Max", "[NUMBER] - Max", "Select Max", " - Maximum", " - Maximum", fives,
     true, LeagueRules::dearestCard, "At least {0}, as some cards cost that much."},
    {"Energy/Turn", "[NUMBER] - Per Turn", "[NUMBER] - Per Turn", "Select Per Turn", " - Per Turn",
     " - Per Turn", fives, true, 1, "At least {0}, or soon nobody can play a card."},
    {"Max Power/Turn", "[NUMBER] - Max Per Turn", "[NUMBER] - Max Per Turn", "Select Max Per Turn",
     " - Maximum", " - Maximum", fives, true},
    {"Turn Time",
     "[NUMBER] Second Turn Time",
     "[NUMBER] Second Turn Time",
     "Select Turn Time",
     " Second",
     " Seconds",
     {0, 10, 20, 30, 40, 50, 60, 120},
     true,
     LeagueRules::shortestTurn,
     "At least {0} seconds, so that cards can be placed."},
    {"Boost", "[NUMBER] - Boost", "[NUMBER] - Boost", "Select Boost", " - Boost", " - Boost", fives, true,
     -CustomRule::longest},
};

bool HasNoLimit(int value) { return value < 0 || value >= LeagueRules::noCap; }

int Bounded(CustomRule::Kind kind, int value) {
  const CustomRule& rule = CustomRule::Of(kind);
  if (!rule.isTyped)
    return std::ranges::find(rule.values, value) == rule.values.end() ? CustomRule::Standard(kind) : value;
  if (kind == CustomRule::MaximumEnergy && (value == 0 || HasNoLimit(value))) return CustomRule::none;
  if (kind == CustomRule::MaxPowerPerTurn && HasNoLimit(value)) return LeagueRules::noCap;
  if (kind == CustomRule::TurnTime && value <= 0) return 0;
  return std::clamp(value, rule.least, CustomRule::longest);
}

}  // namespace

const CustomRule& CustomRule::Of(Kind kind) { return kinds[kind]; }

int CustomRule::Get(const LeagueRules& rules, Kind kind) {
  const int64_t values[] = {rules.numberOfRounds,  rules.numberOfTurns, rules.startingEnergy,
                            rules.minimumEnergy,   rules.energyCap,     rules.energyPerTurn,
                            rules.maxPowerPerTurn, rules.turnDuration};
  return static_cast<int>(std::clamp<int64_t>(values[kind], INT_MIN, INT_MAX));
}

void CustomRule::Set(LeagueRules& rules, Kind kind, int value) {
  int* const values[] = {&rules.numberOfRounds, &rules.numberOfTurns, &rules.startingEnergy,
                         &rules.minimumEnergy,  &rules.energyCap,     &rules.energyPerTurn,
                         &rules.maxPowerPerTurn};
  kind == TurnTime ? void(rules.turnDuration = value) : void(*values[kind] = value);
}

bool CustomRule::IsTooLittle(Kind kind, int value) {
  const bool hasNoLimit = value <= 0 && IsOneOf(kind, MaximumEnergy, TurnTime);
  return !hasNoLimit && value < Of(kind).least;
}

std::string CustomRule::LabelOf(Kind kind, int value) {
  if (kind == MinimumEnergy && value == none) return Localised::Of("No Min");
  if (kind == MaximumEnergy && value <= 0) return Localised::Of("No Max");
  if (kind == MaxPowerPerTurn && HasNoLimit(value)) return Localised::Of("NO CAP");
  if (kind == TurnTime) {
    if (value <= 0 || HasNoLimit(value)) return Localised::Of("No Turn Time");
    if (value % 60 == 0) return Localised::Of("[NUMBER] Minute Turn Time", value / 60);
  }
  return Localised::Count(value, Of(kind).one, Of(kind).many);
}

std::string CustomRule::OfferedLabelOf(Kind kind, int value) {
  if (kind == TurnTime && value == 0) return Localised::Of("None");
  return std::to_string(value) +
         Localised::Of(Numbers::IsOne(value) ? Of(kind).oneValue : Of(kind).manyValue);
}

LeagueRules CustomRule::Sound(const LeagueRules& rules) {
  LeagueRules sound;
  sound.usingCustomRules = true;
  for (int i = 0; i < count; ++i) {
    const auto kind = static_cast<Kind>(i);
    Set(sound, kind, Bounded(kind, Get(rules, kind)));
  }
  if (sound.energyCap != none) sound.minimumEnergy = std::min(sound.minimumEnergy, sound.energyCap);
  for (const FeaturedCollectionData& featured : rules.featuredCollectionsV3) {
    auto& kept = sound.featuredCollectionsV3;
    const bool isRepeated =
        std::ranges::find(kept, featured.code, &FeaturedCollectionData::code) != kept.end();
    if (kept.size() == featuredCollections || isRepeated ||
        !DatabaseManager::GetCollectionWithCode(featured.code))
      continue;
    const auto boost = static_cast<int>(std::clamp<int64_t>(featured.boost, -longest, longest));
    kept.push_back({.code = featured.code, .boost = boost});
  }
  return sound;
}
