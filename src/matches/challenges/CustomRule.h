#pragma once
#include <array>
#include <string>
#include <vector>

#include "battle/engine/records/LeagueRules.h"

// What players can change about a friend battle, in the order of the editor's buttons.
struct CustomRule {
  enum Kind {
    Rounds,
    Turns,
    StartingEnergy,
    MinimumEnergy,
    MaximumEnergy,
    EnergyPerTurn,
    MaxPowerPerTurn,
    TurnTime,
    Boost,  // of one featured collection
  };
  static constexpr int count = Boost;  // those that a rule set has once
  static constexpr int none = -1;      // no limit
  static constexpr int longest = 999;  // what can be typed

  // Texts by localisation key.
  const char* title;
  const char *one, *many;            // "[NUMBER] - Rounds"
  const char* unset;                 // on the button until something is chosen
  const char *oneValue, *manyValue;  // stand behind a value on offer
  std::vector<int> values;           // on offer
  bool isTyped;                      // or any other number
  int least = 0;
  const char* whyNotLess = "";  // where nobody could play with less

  static const CustomRule& Of(Kind kind);
  static int Get(const LeagueRules& rules, Kind kind);
  static void Set(LeagueRules& rules, Kind kind, int value);
  static bool IsTooLittle(Kind kind, int value);
  static int Standard(Kind kind) { return kind == Boost ? 0 : Get({}, kind); }
  static std::string LabelOf(Kind kind, int value);         // on the editor's button
  static std::string OfferedLabelOf(Kind kind, int value);  // on the button of a value

  // What somebody else wrote, cut to what the editor could have made: known collections, sensible numbers.
  static LeagueRules Sound(const LeagueRules& rules);
  static constexpr size_t featuredCollections = 3;
};
