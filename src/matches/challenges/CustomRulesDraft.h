#pragma once
#include <set>

#include "matches/challenges/CustomRule.h"

// The rules that a player puts together, without a screen. The player's own draft lives in the `Customer`, so
// the editor opens with it again.
class CustomRulesDraft {
 public:
  CustomRulesDraft() { Clear(); }

  const LeagueRules& Rules() const { return rules; }
  const std::vector<FeaturedCollectionData>& Featured() const { return rules.featuredCollectionsV3; }
  bool IsEmpty() const { return chosen.empty() && Featured().empty(); }

  // The code under which others find these rules; empty until there is one. Every change forgets it.
  std::string currrentCode;

  int Value(CustomRule::Kind kind) const { return CustomRule::Get(rules, kind); }
  bool IsChosen(CustomRule::Kind kind) const { return chosen.contains(kind); }
  void Choose(CustomRule::Kind kind, int value);
  void Reset(CustomRule::Kind kind);

  // Slots fill from the first on. A collection stands in one slot only.
  void Feature(size_t slot, const std::string& collectionCode);
  void RemoveFeatured(size_t slot);
  void SetBoost(size_t slot, int boost);

  void Load(const LeagueRules& fromSomebody);
  void LoadAsTheyAre(const LeagueRules& fromSomebody);  // to be looked at, not to be changed
  void Clear();

 private:
  LeagueRules rules;
  std::set<CustomRule::Kind> chosen;
};
