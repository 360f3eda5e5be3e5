#pragma once
#include "battle/engine/bot/PotentialPlay.h"
#include "engine/data/Random.h"

// The bot's search: values every set of one to three cards that a side can afford, in every order of slots
// where that matters. It looks no further than this turn.
class HandAnalyzer {
 public:
  std::vector<PotentialPlay> potentialPlays;  // of the last search, best first
  float roundPriority = 1.05f;                // weight of this round against those to come
  float avgEnergy = 0;                        // of the deck, by a standard deck's size
  float avgPower = 0;
  bool isDebugAFKBotMode = false;  // plays nothing

  explicit HandAnalyzer(PlayerValues& side) : side(side) {}

  void LearnDeck();
  void CalculatePotentialPlays(Random& random);
  void CalculateRoundPriority();
  // A play of the last search that suits a strength between the bounds: the best for 1, an average one for 0.
  const PotentialPlay* Choose(float lowerBound, float upperBound, Random& random) const;

 private:
  void LogRanking() const;
  void Consider(const GameCards& cards, Random& random);
  PotentialPlay BestPlay(const GameCards& cards, Random& random) const;

  PlayerValues& side;
};
