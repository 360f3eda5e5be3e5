#pragma once
#include "battle/engine/rules/PlayerValues.h"

class HandAnalyzer;

// The bot's guesses take these as given, whatever a match's own rules say.
constexpr float standardDeckSize = 18;
constexpr float standardHandSize = 5;

// Power and energy that something brings, in this round and in those to come.
struct ValueSet {
  float roundPower = 0;
  float roundEnergy = 0;
  float futurePower = 0;
  float futureEnergy = 0;

  void ApplyMultiplier(float multiplier);
};

// One way for the bot to play its turn, and what that is worth. The cards stand in play while it is made.
class PotentialPlay {
 public:
  GameCards cardsToPlay;
  std::vector<int> cardPositions;  // the slot of each card
  float totalValue = 0;

  PotentialPlay(const GameCards& cards, PlayerValues& side, const HandAnalyzer& analyzer);

 private:
  // How long an effect lasts from a given turn on.
  struct Duration {
    float turnsInRound = 0;
    float turnsAfterRound = 0;
    float Total() const { return turnsInRound + turnsAfterRound; }
  };
  // The shares of each side's cards that an ability can touch.
  struct Chances {
    float mine = 0;
    float theirs = 0;
  };

  void ValueCard(const GameCard& card);
  void ValueAbility(const GameCard& card, const Ability& ability);
  void ValueBurnRelief(const GameCard& card);
  void ValueComingArenas(const GameCard& card);

  // What an ability is worth when it acts in a given turn (AbilityEstimates.cpp).
  ValueSet Estimate(const GameCard& card, const Ability& ability, float value, int turn, int round,
                    bool now) const;
  float CalculateAbilityValueForCurrentTurn(const GameCard& card, const Ability& ability) const;
  float CountModifierCards(const GameCard& card, const Ability& ability) const;
  Duration CalculateMaxNumberOfTurns(const Ability& ability, int turn, int round) const;
  ValueSet CalculatePlayerTargetValuesForAbility(const Ability& ability, float value, int turn,
                                                 int round) const;
  ValueSet CalculateCardTargetValuesForAbility(const GameCard& card, const Ability& ability, float value,
                                               int turn, int round, bool thisTurn) const;

  // How many cards it touches (TargetEstimates.cpp).
  GameCards MyTargets(const GameCard& card, const Ability& ability) const;
  float Selected(const GameCard& card, const Ability& ability, const AbilityTarget& target,
                 AbilityTargetType type) const;
  float ChanceOfMyCardBeingATarget(const GameCard& card, const Ability& ability,
                                   const AbilityTarget& target) const;
  float ChanceOfOpponentCardBeingATarget(const GameCard& card, const Ability& ability,
                                         const AbilityTarget& target) const;
  float EstimateCardTargetsPlayedThisTurn(const GameCard& card, const Ability& ability,
                                          const GameCards& myTargets, Chances chances) const;
  float EstimateTargetsPlayedNextTurn(const Ability& ability, const GameCards& myTargets,
                                      Chances chances) const;

  // How likely a condition will be met if the card is held back (TriggerLikelihoods.cpp).
  float LikelihoodLaterThisRound(const GameCard& card, const Ability& ability) const;
  float LikelihoodAfterThisRound(const GameCard& card, const Ability& ability) const;
  float GetLikelihoodOfAbilityTriggeringLaterThisRound(const GameCard& card,
                                                       const AbilityCondition& condition, int turn,
                                                       int round) const;
  float GetLikelihoodOfAbilityTriggeringAfterThisRound(const GameCard& card,
                                                       const AbilityCondition& condition, int round) const;
  float PresentValue(const GameCard& card, const AbilityCondition& condition) const;
  int MatchingNeighbours(const GameCard& card, const AbilityCondition& condition) const;
  bool HasArenaAhead(const GameCard& card, int round) const;

  PlayerValues* side;
  const MatchState* match;
  const HandAnalyzer* analyzer;
  float avgCardsPlayedPerTurn;
  float thisRoundEnergy = 0;
  float thisRoundPower = 0;
  float futureRoundsPower = 0;
  float futureRoundsEnergy = 0;
};
