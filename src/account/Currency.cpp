#include "account/Currency.h"

#include "account/Customer.h"

namespace {

constexpr Currency currencies[] = {
    {Currency::experience, "XP", nullptr, "xp"},
    {Currency::coins, "Coins", &Customer::coinCount, "coins"},
    {Currency::gems, "Gems", &Customer::gemCount, "gems"},
    {Currency::spins, "Spins", &Customer::regularSpinsCount},
    {Currency::goldSpins, "Golden spins", &Customer::goldSpinsCount},
    {Currency::tradeTokens, "Trade tokens", &Customer::tradeTokens, "trades"},
    {Currency::seasonPoints, "Season points", &Customer::battlePassPoints, "seasonPoints"},
    {"6000", "Generator", &Customer::basicGeneratorCount, "generators"},
    {"6001", "Fast generator", &Customer::fastGeneratorCount, "generators"},
    {"6002", "Very fast generator", &Customer::veryFastGeneratorCount, "generators"},
    {"6003", "Instant generator", &Customer::instantGeneratorCount, "generators"},
    {"6500", "Deck slots", &Customer::deckSlotsCount},
};

}  // namespace

std::span<const Currency> Currency::All() { return currencies; }

const Currency* Currency::Find(std::string_view id) {
  const auto* found = std::ranges::find(currencies, id, &Currency::id);
  return found == std::end(currencies) ? nullptr : found;
}
