#pragma once
#include <optional>
#include <string>

#include "engine/core/Routine.h"

struct LeagueRules;

// Custom rules under short codes, for all players. The same rules have the same code.
class RulesCodes {
 public:
  static constexpr int length = 9;

  // Finds the code of these rules or makes one; empty when the database can't be reached.
  static Routine CodeOf(LeagueRules rules, std::string& code);
  // None when nobody has made the code. `answered` is false when the database can't be reached.
  static Routine RulesOf(std::string code, std::optional<LeagueRules>& rules, bool& answered);

  // What tells rule sets apart: "5-3-7-0--1-7-9999-SEA_10". The turn time is not part of it.
  static std::string RulesString(const LeagueRules& rules);
  static bool IsCode(const std::string& text);
};
