#pragma once
#include "battle/engine/rules/PlayerValues.h"

// Whether an ability acts on a player's energy or power per turn instead of on cards.
bool DoesAbilityTargetAPlayer(const Ability& ability);

// Finds what an ability of one side acts on, and with which value. Changes nothing. The order of the results
// is the order in which they are affected, the same on both devices of a live match.
class AbilityTargeting {
 public:
  explicit AbilityTargeting(PlayerValues& side) : side(side) {}

  // The ability fires when its card is played, and cards are still being placed: the other side's are hidden.
  bool IsPreview(const Ability& ability) const;

  std::vector<BaseTargetable*> GetAllTargetsForAbility(const GameAgent& agent, const Ability& ability) const;
  // The cards of one description, after random choice and cap. `type` looks in another place instead.
  GameCards TargetGameCards(const GameAgent& agent, const Ability& ability, const AbilityTarget& target,
                            bool overrideSkipUnknown, std::optional<AbilityTargetType> type = {}) const;
  // How many times the ability's value counts.
  int GetAbilityValueCount(const GameAgent& agent, const Ability& ability) const;
  // What one target receives.
  int GetAbilityValue(const GameAgent& agent, const Ability& ability, int valueCount, int targetIndex) const;

 private:
  std::vector<BaseTargetable*> GetTargetedPlayers(const Ability& ability) const;
  std::vector<BaseTargetable*> GetTargetedPlaySlots(const GameCard& card, const Ability& ability) const;
  GameCards GetCardsForTargetType(const GameAgent& agent, const Ability& ability, AbilityTargetType type,
                                  bool skipUnknown) const;
  void FilterCardsByTargetDetail(GameCards& cards, const AbilityTarget& target, bool skipUnknown) const;
  void FilterCardsByTargetCondition(GameCards& cards, const AbilityTarget& target, bool skipUnknown) const;
  void FilterCardsByTargetRarity(GameCards& cards, const AbilityTargetRarity& rarity, bool skipUnknown) const;
  GameCards PerformRandomSelection(const GameCards& cards, const GameAgent& agent, const Ability& ability,
                                   bool skipUnknown) const;
  GameCards CardsPlayedBefore(bool mine, bool theirs) const;
  void RemoveOpponentCards(GameCards& cards) const;

  PlayerValues& side;
};
