#pragma once
#include "battle/engine/rules/BattleCatalogue.h"
#include "engine/data/Random.h"
#include "operator/competition/MatchJudge.h"

// Plays a live match again from what both players published, for the operator: each side is played as its own
// device did, which checks all moves of the other one. Whoever broke the rules, or lied about a round, has
// lost. A fault of the replay itself helps nobody: then the match goes to whoever was ahead in rounds.
class MatchReferee {
 public:
  explicit MatchReferee(std::shared_ptr<const BattleCatalogue> catalogue) : catalogue(std::move(catalogue)) {}
  // Breaks off a match that runs in the same process, so it gets one of its own: `RefereeProcess`.
  Replay operator()(const MatchRecord& match, const std::string& id, Replay& soFar) const;
  Json DrawArenas(const std::string& rules, const std::string& gameType, Random& random) const;

 private:
  std::shared_ptr<const BattleCatalogue> catalogue;
};
