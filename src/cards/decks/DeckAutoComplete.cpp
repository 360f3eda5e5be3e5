#include "cards/decks/DeckAutoComplete.h"

#include <numeric>

namespace {

// What the energy of a match is enough for. The bots have found it: decks that cost less leave energy over,
// those that cost more wait for it.
constexpr double energyOfACard = 2.8;

double Worth(const RWCardModel& card, double priceOfEnergy) {
  constexpr double worthOfAbility = 3;
  return card.power - priceOfEnergy * card.energy + (card.abilityTitle.empty() ? 0 : worthOfAbility);
}

int EnergyOf(const CardList& cards) {
  return std::accumulate(cards.begin(), cards.end(), 0, [](int energy, const CardModel& card) {
    return energy + (card ? card->energy : 0);
  });
}

}  // namespace

// The less energy is made to cost, the dearer the cards that are worth it. How cheap it has to be depends on
// what the player owns.
CardList DeckAutoComplete::Choose(const CardList& deck, const CardList& candidates) {
  CardList others, best;
  std::ranges::copy_if(candidates, std::back_inserter(others), [&](const CardModel& card) {
    return std::ranges::none_of(deck, [&](const CardModel& other) { return other && other->id == card->id; });
  });
  const size_t places = std::min(others.size(), static_cast<size_t>(std::ranges::count(deck, nullptr)));
  const double wanted = energyOfACard * static_cast<double>(deck.size()) - EnergyOf(deck);
  double price = 16;
  do {
    std::ranges::stable_sort(others, std::greater(),
                             [price](const CardModel& card) { return Worth(*card, price); });
    best.assign(others.begin(), others.begin() + static_cast<std::ptrdiff_t>(places));
  } while (EnergyOf(best) < wanted && (price -= 0.1) > 0);
  return best;
}
