#pragma once
#include "battle/engine/rules/BaseTargetable.h"

struct MatchState;

// An owner of abilities in a match: a card, or a side's agent for the abilities of the rules.
class GameAgent {
 public:
  struct AbilityTargetState {
    BaseTargetable* target;
    int abilityValue = 0;
    bool resolved = false;  // has received its effect
  };
  // The targets of an ability, in the order in which they receive their effects.
  struct AbilityResolveState {
    const Ability* ability;
    std::vector<AbilityTargetState> targets;

    AbilityTargetState* Find(const BaseTargetable* target);
  };
  using ResolveStates = std::vector<AbilityResolveState>;

  PlayerValues& side;
  std::span<const Ability> abilities;  // the place of an ability in this list enters its random choices
  ResolveStates abilityResolveStates;
  ResolveStates abilityRecycleStates;  // of abilities that last until this owner is recycled
  int environmentBonus = 0;            // power that the round's arena gives

  explicit GameAgent(PlayerValues& side) : side(side) {}
  GameAgent(const GameAgent&) = default;
  virtual ~GameAgent() = default;

  virtual GameCard* Card() const { return nullptr; }
  virtual std::string CodeWithPlayerId() const = 0;  // names this owner in lists of effects
  virtual std::string ReadableName() const = 0;

  MatchState& Match() const;
  bool IsOpponents() const;
  // Both devices of a live match get the same seed for the same ability, turn and target.
  int GetRandomSeed(const Ability& ability, int targetIndex) const;
  bool HasOnlyHiddenAbilities() const;

  // Finds targets and values for every ability that answers the trigger. Returns whether there are new ones.
  bool EstablishAbilityTargets(AbilityTrigger currentTrigger);
  // Applies what is still pending. An effect changes numbers and marks, never a card's place, and only places
  // and the phases of a turn are triggers: so no chain of abilities can set itself off again.
  void TriggerLinesAndAbilities();

  const AbilityResolveState* GetTargetsForAbility(const Ability& ability) const;
  void RemoveOnPlayEffectsForAbility(const Ability& ability);
  void RemoveOnRecycleEffectsForAbility(const Ability& ability);
  // Takes back everything that was applied while cards were being placed, to be worked out anew for good.
  void WithdrawPreview();
  // Whether something on that side was taken back and hasn't been worked out yet.
  bool OwesPreviewOn(const PlayerValues& itsSide) const;

 protected:
  virtual std::string SeedName() const { return CodeWithPlayerId(); }
  virtual std::string SeedOwner() const { return ""; }

 private:
  AbilityResolveState& StateOf(const Ability& ability);
  void KeepUntilRecycled(const AbilityResolveState& state);
  void ApplyPending(AbilityResolveState& state);
  std::vector<const Ability*> AbilitiesInOrderOfChoice() const;
  bool WasShown(const Ability& ability, const AbilityTargetState& target);

  ResolveStates shownPreviews;  // what the view has shown already of the effects to come
};

// Owns the abilities that the match's rules give to a side.
class GameRulesAgent : public GameAgent {
 public:
  using GameAgent::GameAgent;
  void SetAbilities(const std::vector<Ability>& list);

  std::string CodeWithPlayerId() const override { return "Game"; }
  std::string ReadableName() const override { return "GAME RULES"; }

 private:
  std::vector<Ability> ruleAbilities;
};
