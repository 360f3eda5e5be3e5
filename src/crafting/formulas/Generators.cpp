#include "crafting/formulas/Generators.h"

#include "account/Customer.h"

namespace {
constexpr Generators::Kind kinds[] = {
    {Generators::basic, "Generator", "Speed 1x", "Crafting/basicGenerator", "Crafting/basicGeneratorBorder",
     "Crafting/basicConsumableIcon", "#91C6FA", &Customer::basicGeneratorCount},
    {6001, "Fast generator", "Speed 2x", "Crafting/fastGenerator", "Crafting/fastGeneratorBorder",
     "Crafting/fastConsumableIcon", "#7BF29C", &Customer::fastGeneratorCount},
    {6002, "Very fast generator", "Speed 4x", "Crafting/superFastGenerator",
     "Crafting/superFastGeneratorBorder", "Crafting/superFastConsumableIcon", "#FFB259",
     &Customer::veryFastGeneratorCount},
    {Generators::instant, "Instant generator", "At once", "Crafting/instaGenerator",
     "Crafting/instaGeneratorBorder", "Crafting/instaConsumableIcon", "#F08BFF",
     &Customer::instantGeneratorCount}};
}

const Generators::Kind* Generators::Find(int id) {
  const auto* found = std::ranges::find(kinds, id ? id : basic, &Kind::id);
  return found == std::end(kinds) ? nullptr : found;
}

Generators::ClockTime::ClockTime(int64_t all)
    : hours(fmt::format("{:02}", all / 3600)),
      minutes(fmt::format("{:02}", all / 60 % 60)),
      seconds(fmt::format("{:02}", all % 60)) {}
