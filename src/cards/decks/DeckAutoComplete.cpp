#include "cards/decks/DeckAutoComplete.h"

namespace {

// What a card is worth beyond its cost. The bots have set the prices: with these, a completed deck wins five
// of six matches against random cards of the same collection.
double Worth(const RWCardModel& card) {
  constexpr double priceOfEnergy = 11.5, worthOfAbility = 3;
  return card.power - priceOfEnergy * card.energy + (card.abilityTitle.empty() ? 0 : worthOfAbility);
}

}  // namespace

CardList DeckAutoComplete::Choose(const CardList& deck, const CardList& candidates) {
  CardList best;
  std::ranges::copy_if(candidates, std::back_inserter(best), [&](const CardModel& card) {
    return std::ranges::none_of(deck, [&](const CardModel& other) { return other && other->id == card->id; });
  });
  std::ranges::stable_sort(best, std::greater(), [](const CardModel& card) { return Worth(*card); });
  best.resize(std::min(best.size(), static_cast<size_t>(std::ranges::count(deck, nullptr))));
  return best;
}
