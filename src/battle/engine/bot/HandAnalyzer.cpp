#include "battle/engine/bot/HandAnalyzer.h"

#include "battle/engine/rules/MatchState.h"
#include "engine/data/Log.h"

namespace {

using Slots = std::vector<int>;

// For one, two or three cards: every way to place them.
const std::vector<Slots> slotOrders[] = {
    {{0}, {1}, {2}},
    {{0, 1}, {0, 2}, {1, 0}, {1, 2}, {2, 0}, {2, 1}},
    {{0, 1, 2}, {0, 2, 1}, {1, 0, 2}, {1, 2, 0}, {2, 0, 1}, {2, 1, 0}},
};

float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

}  // namespace

void HandAnalyzer::LearnDeck() {
  int energy = 0, power = 0;
  for (const GameCard& card : side.playerCards) {
    energy += card.cardModel->energy;
    power += card.cardModel->power;
  }
  avgEnergy = static_cast<float>(energy == 0 ? 1 : energy) / standardDeckSize;
  avgPower = static_cast<float>(power) / standardDeckSize;
}

void HandAnalyzer::CalculateRoundPriority() {
  const MatchState& match = side.match;
  const PlayerValues& human = side.Opponent();
  if (side.CurrentEnergy() == 0) return;
  if (human.roundsWon == match.numberOfRounds / 2) {
    roundPriority = 2;
    return;
  }
  roundPriority = 0.2f * static_cast<float>(human.roundsWon) + 1.1f;
  const auto lead = static_cast<float>((side.roundScore + side.DeltaPowerPerTurn()) -
                                       (human.roundScore + human.DeltaPowerPerTurn()));
  // A round that is as good as lost isn't worth much.
  if (match.turnNumber == 1) roundPriority -= 0.5f * Clamp01((lead + 250) / -250);
  if (match.turnNumber + 1 >= match.numberOfTurns) roundPriority -= Clamp01((lead + 100) / -400);
}

void HandAnalyzer::CalculatePotentialPlays(Random& random) {
  potentialPlays.clear();
  CalculateRoundPriority();
  if (isDebugAFKBotMode) return;
  const GameCards hand = side.CardsInHand();
  for (size_t a = 0; a < hand.size(); a++) Consider({hand[a]}, random);
  for (size_t a = 0; a < hand.size(); a++)
    for (size_t b = a + 1; b < hand.size(); b++) Consider({hand[a], hand[b]}, random);
  for (size_t a = 0; a < hand.size(); a++)
    for (size_t b = a + 1; b < hand.size(); b++)
      for (size_t c = b + 1; c < hand.size(); c++) Consider({hand[a], hand[b], hand[c]}, random);
  std::ranges::stable_sort(potentialPlays, std::greater(), &PotentialPlay::totalValue);
  LogRanking();
}

void HandAnalyzer::LogRanking() const {
  LogInfo("Total Energy: {}", side.CurrentEnergy());
  for (size_t i = 0; i < potentialPlays.size(); i++) {
    std::string names;
    for (const GameCard* card : potentialPlays[i].cardsToPlay) names += card->cardModel->name + " ";
    LogInfo("Rank {}) {} || Value: {}", i + 1, names, potentialPlays[i].totalValue);
  }
}

void HandAnalyzer::Consider(const GameCards& cards, Random& random) {
  int energy = 0;
  for (const GameCard* card : cards) {
    if (card->IsLocked()) return;
    energy += card->GetCurrentEnergy();
  }
  if (energy > side.CurrentEnergy()) return;
  // While they are valued the cards stand in play, so that every question about the board sees them there.
  for (GameCard* card : cards) card->position = CardPosition::IN_PLAY;
  potentialPlays.push_back(BestPlay(cards, random));
  for (GameCard* card : cards) {
    card->position = CardPosition::IN_HAND;
    card->inPlaySlot = CardInPlaySlot::NONE;
  }
}

PotentialPlay HandAnalyzer::BestPlay(const GameCards& cards, Random& random) const {
  const std::vector<Slots>& orders = slotOrders[cards.size() - 1];
  const bool dependsOnPosition = std::ranges::any_of(
      cards, [](const GameCard* card) { return card->cardModel->AreAbilitiesPositionDependent(); });
  if (!dependsOnPosition) {
    PotentialPlay play(cards, side, *this);
    play.cardPositions = orders[random.Index(orders.size())];
    return play;
  }
  std::optional<PotentialPlay> best;
  for (const Slots& slots : orders) {
    for (size_t i = 0; i < cards.size(); i++) cards[i]->inPlaySlot = static_cast<CardInPlaySlot>(slots[i]);
    PotentialPlay play(cards, side, *this);
    if (best && play.totalValue <= best->totalValue) continue;
    play.cardPositions = slots;
    best = std::move(play);
  }
  return *best;
}

const PotentialPlay* HandAnalyzer::Choose(float lowerBound, float upperBound, Random& random) const {
  if (potentialPlays.empty()) return nullptr;
  const float strength = Clamp01(static_cast<float>(random.Between(lowerBound, upperBound)));
  const auto worst = static_cast<float>(potentialPlays.size() - 1) / 2;
  return &potentialPlays[static_cast<size_t>(std::lround((1 - strength) * worst))];
}
