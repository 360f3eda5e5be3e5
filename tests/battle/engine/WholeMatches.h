#pragma once
#include "battle/engine/match/GameMaster.h"
#include "tests/battle/engine/TestCatalogue.h"

// The game's cards, every other one with an ability whose outcome depends on hidden cards, on order or on
// chance.
inline TestCatalogue TrickyCatalogue() {
  const std::string effects[] = {
      R"("value": 1, "target": "THIS_CARD", "modTarget": "BOTH_HANDS", "modTargetCondition": "MINIMUM_POWER")",
      R"("abilityValueRandomMin": 1, "abilityValueRandomMax": 9, "target": "BOTH_HANDS", "targetRarityTier": "RARE")",
      R"("value": 3, "target": "RANDOM_CARD_IN_EITHER_HAND", "targetCount": 2, "duration": "UNTIL_GAME_END")",
      R"("effect": "LOCK", "target": "BOTH_HANDS", "targetCount": 3, "excludeSelf": 1, "duration": "NEXT_TURN")",
      R"("value": 5, "target": "BOTH_ALL_CARDS", "targetCondition": "LOCKED", "duration": "UNTIL_ROUND_END")",
      R"("effect": "ENERGY", "value": 2)",
      R"("effect": "ENERGY_DRAIN", "value": 1)",
      R"("effect": "ENERGY", "value": 3, "target": "PLAYER_IN_PLAY")",
      R"("effect": "ENERGY", "value": -2, "target": "PLAYER_HAND", "targetCount": 2, "duration": "THIS_TURN")",
      R"("trigger": "START_OF_TURN", "value": 4, "target": "THIS_CARD", "condition1": "ARENA_BOOST")",
  };
  TestCatalogue catalogue;
  size_t next = 0;
  for (const auto& content : TestCatalogue::FromContent().cards) {
    RWCardModel card = *content;
    if (card.id % 2 == 0)
      card.SetAbilityString(
          TestCatalogue::AbilityText(ParseJson("[{" + effects[next++ % std::size(effects)] + "}]")));
    catalogue.Add(std::move(card));
  }
  return catalogue;
}

// All alike, so that many rounds are equal and go on.
inline TestCatalogue EqualCards() {
  TestCatalogue catalogue;
  for (const auto& known : TestCatalogue::FromContent().cards) {
    RWCardModel card;
    card.id = known->id;
    card.code = known->code;
    card.albumKey = "SEA";
    card.power = 10;
    card.energy = 1;
    catalogue.Add(std::move(card));
  }
  return catalogue;
}

// Rules that make short rounds, or such as no league has.
inline LeagueRules AnyRules(Random& random, bool isShort) {
  LeagueRules rules;
  if (isShort) {
    rules.numberOfTurns = 1;
  } else {
    rules.numberOfRounds = 3;
    rules.startingEnergy = 5 * random.Int(1, 5);
    rules.energyPerTurn = 5 * random.Int(1, 4);
    rules.energyCap = 5 * random.Int(2, 6);
    rules.minimumEnergy = 5 * random.Int(0, 3);
    rules.maxPowerPerTurn = 5 * random.Int(1, 4);
  }
  return rules;
}

// All that two runs of the same match must agree on.
inline std::string Describe(const PlayerValues& side) {
  std::string text = fmt::format("{} {} {} {} {} {} {}", side.energyStartOfTurn, side.DeltaPowerPerTurn(),
                                 side.DeltaEnergyPerTurn(), side.turnScore, side.roundScore, side.roundsWon,
                                 side.comboCountStartOfTurn);
  for (const GameCard& card : side.playerCards)
    text += fmt::format(" | {} {} {} {} {} {}", card.cardModel->code, static_cast<int>(card.position),
                        card.positionIndex, card.GetCurrentPower(), card.GetCurrentEnergy(), card.IsLocked());
  return text;
}
