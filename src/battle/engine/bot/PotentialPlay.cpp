#include "battle/engine/bot/PotentialPlay.h"

#include "battle/engine/bot/HandAnalyzer.h"
#include "battle/engine/rules/AbilityConditions.h"
#include "battle/engine/rules/MatchState.h"

void ValueSet::ApplyMultiplier(float multiplier) {
  for (float* value : {&roundPower, &roundEnergy, &futurePower, &futureEnergy}) *value *= multiplier;
}

namespace {

// About one card for every six energy, of at most three.
float AverageCardsPerTurn(const MatchState& match) {
  const auto turns = static_cast<float>(match.numberOfRounds * match.numberOfTurns);
  const auto energy =
      static_cast<float>(match.startingEnergy) + turns * static_cast<float>(match.baseEnergyPerTurn);
  return std::min(energy / turns / 6, 3.0f);
}

// Points of power for a point of energy: ten for a side without income, none for one that can afford
// everything.
float EnergyWeight(const PlayerValues& side, const HandAnalyzer& analyzer) {
  const float ratio = static_cast<float>(side.DeltaEnergyPerTurn()) / (analyzer.avgEnergy * 3);
  return ratio < 0 ? 10 : 10 - 10 * std::min(ratio, 1.0f);
}

}  // namespace

PotentialPlay::PotentialPlay(const GameCards& cards, PlayerValues& side, const HandAnalyzer& analyzer)
    : cardsToPlay(cards),
      side(&side),
      match(&side.match),
      analyzer(&analyzer),
      avgCardsPlayedPerTurn(AverageCardsPerTurn(side.match)) {
  for (const GameCard* card : cards) ValueCard(*card);
  const float weight = EnergyWeight(side, analyzer);
  thisRoundPower += thisRoundEnergy * weight;
  futureRoundsPower += futureRoundsEnergy * weight;
  totalValue = analyzer.roundPriority * thisRoundPower + (2 - analyzer.roundPriority) * futureRoundsPower;
}

void PotentialPlay::ValueCard(const GameCard& card) {
  thisRoundEnergy -= static_cast<float>(card.GetCurrentEnergy());
  thisRoundPower += static_cast<float>(card.GetCurrentPower());
  for (const Ability& ability : card.abilities) {
    if (!IsOneOf(ability.abilityTrigger, AbilityTrigger::ON_PLAY, AbilityTrigger::ON_RECYCLE)) continue;
    ValueAbility(card, ability);
    if (card.IsBurning() || card.totalBurnValue >= 1) ValueBurnRelief(card);
  }
  ValueComingArenas(card);
}

// Playing the card now is worth what its ability does now, less what it would do if the card were held back.
void PotentialPlay::ValueAbility(const GameCard& card, const Ability& ability) {
  const int turn = match->turnNumber;
  const int round = match->roundNumber;
  const float value = CalculateAbilityValueForCurrentTurn(card, ability);
  const bool triggered = AbilityConditions(*side).CheckConditions(card, ability, ability.abilityTrigger,
                                                                  cardsToPlay, nullptr) != 0;

  ValueSet now, laterThisRound, afterThisRound;
  if (triggered) now = Estimate(card, ability, value, turn, round, true);
  if (turn < match->numberOfTurns - 1) {
    laterThisRound = Estimate(card, ability, value, turn + 1, round, false);
    laterThisRound.ApplyMultiplier(LikelihoodLaterThisRound(card, ability));
  }
  if (round < match->numberOfRounds - 1) {
    afterThisRound = Estimate(card, ability, value, 0, round + 1, false);
    afterThisRound.ApplyMultiplier(LikelihoodAfterThisRound(card, ability));
  }
  thisRoundPower += 2 * now.roundPower - laterThisRound.roundPower;
  thisRoundEnergy += 2 * now.roundEnergy - laterThisRound.roundEnergy;
  futureRoundsPower += 3 * now.futurePower - laterThisRound.futurePower - afterThisRound.roundPower -
                       afterThisRound.futurePower;
  futureRoundsEnergy += 3 * now.futureEnergy - laterThisRound.futureEnergy - afterThisRound.roundEnergy -
                        afterThisRound.futureEnergy;
}

// A burning card loses less when it is played, and so recycled, before the fire has used up its power.
void PotentialPlay::ValueBurnRelief(const GameCard& card) {
  const int turnsLeft = std::max(match->numberOfTurns - match->turnNumber + 1, 0);
  const int power = card.cardModel->power;
  for (const AbilityEffect& effect : card.effects) {
    const int burn = effect.ability->abilityValue;
    if (effect.Kind() != AbilityEffectEnum::BURN || burn <= 0) continue;
    const auto duration = CalculateMaxNumberOfTurns(*effect.ability, match->turnNumber, match->roundNumber);
    const int turnsToBurnOut = (power - card.totalBurnValue + burn - 1) / burn;
    const int turns = std::min(static_cast<int>(duration.Total()), turnsToBurnOut);
    if (turns < 1 || turnsLeft < 1) continue;
    const bool isLastTurn = turnsToBurnOut == 1;
    thisRoundPower += static_cast<float>(isLastTurn ? power % burn : burn);
  }
  futureRoundsPower += analyzer->avgPower;
  if (match->turnNumber + 1 < match->numberOfTurns) thisRoundPower += static_cast<float>(card.totalBurnValue);
}

void PotentialPlay::ValueComingArenas(const GameCard& card) {
  const auto bonus = [&](int round) -> float {
    if (round >= match->numberOfRounds || round >= static_cast<int>(match->roundLozenges.size())) return 0;
    return static_cast<float>(match->roundLozenges[round].BoostFor(*card.cardModel).second);
  };
  futureRoundsPower += bonus(match->roundNumber + 1) + 0.2f * bonus(match->roundNumber + 2);
}
