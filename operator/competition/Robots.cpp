#include "operator/competition/Robots.h"

#include <algorithm>

#include "engine/data/Records.h"
#include "operator/Blocks.h"
#include "operator/Store.h"
#include "operator/database/RealtimeDatabase.h"

namespace {

constexpr int64_t firstId = 1001;
constexpr size_t deckSize = 18;

constexpr const char* names[] = {
    "TideTurner", "CometTail",  "MossyRock",  "Inkwell",      "OldLantern",  "SaltyDog",     "PaperTiger",
    "QuietOwl",   "Marmalade",  "NorthStar",  "BrassKey",     "Thunderbird", "LittleWave",   "CopperKettle",
    "Snowfinch",  "MapMaker",   "RedPanda77", "Gravity9",     "BlueHeron",   "StoneSkipper", "Mothlight",
    "SeaGlass",   "PixelFern",  "TinRobot",   "Ammonite",     "LuckyPenny",  "WildThyme",    "DustyAtlas",
    "EmberFox",   "Zeppelina",  "MoonMoth",   "Cartographer", "GreenFlash",  "Bumblebee42",  "Nightjar",
    "OrangePeel", "SilverPine", "TopHat-Tom", "Ravenwood",    "SunnySideUp", "Kestrel",      "Polaris-B",
    "AcornThief", "VelvetMole", "Driftwood",  "Hopscotch",    "IceCreamVan", "Windmill",
};

}  // namespace

Robots::Robots(Store& store, RealtimeDatabase& database, std::shared_ptr<const Catalogue> given)
    : store(store), database(database), catalogue(std::move(given)) {
  constexpr size_t count = std::size(names);
  // Neighbours on the list are far apart in skill.
  for (size_t i = 0; i < count; ++i)
    robots.push_back({firstId + static_cast<int64_t>(i), names[i],
                      static_cast<double>(i * 19 % count) / static_cast<double>(count - 1)});
}

void Robots::Enter(int64_t now) {
  if (store.Has("SELECT 1 FROM customer WHERE id = ?", robots.back().id)) return;
  const Json levels = database.Read(DataPath("level"));
  for (const Robot& robot : robots) {
    const Json& level = levels.at(static_cast<size_t>(robot.skill * static_cast<double>(levels.size() - 1)));
    const int xp = ValueOr(level, "xp_threshold", 0);
    const std::vector<std::string> avatars = CosmeticsAt(ValueOr(level, "level", 1), "avatar");
    store.Run("INSERT OR IGNORE INTO customer (id, uid, nickname, created, xp) VALUES (?, ?, ?, ?, ?)",
              robot.id, "robot-" + std::to_string(robot.id), robot.nickname, now, xp);
    database.Write(DataPath("cust_profiles/" + std::to_string(robot.id)),
                   {{"avatar", avatars[static_cast<size_t>(robot.id * 7) % avatars.size()]},
                    {"level", ValueOr(level, "level", 1)},
                    {"rank", ValueOr(level, "rank", "")},
                    {"xp", xp},
                    {"onlineV2", 0}},
                   now);
  }
}

const Robots::Robot* Robots::Find(const std::string& customer) const {
  const auto found =
      std::ranges::find(robots, customer, [](const Robot& robot) { return std::to_string(robot.id); });
  return found == robots.end() ? nullptr : &*found;
}

const Robots::Robot& Robots::Near(int64_t elo, const std::string& customer) const {
  constexpr size_t choice = 5;
  std::vector<const Robot*> nearest;
  for (const Robot& robot : robots) nearest.push_back(&robot);
  std::ranges::sort(nearest, {}, [&](const Robot* robot) { return std::abs(robot->Elo() - elo); });
  std::ranges::stable_partition(nearest, [&](const Robot* robot) {
    return !IsBlockBetween(store, customer, std::to_string(robot->id));
  });
  return *nearest[Chance().Index(choice)];
}

std::vector<std::string> Robots::DeckWorth(int64_t strength, Random& random) const {
  std::vector<const Catalogue::Card*> cards;
  for (const auto& card : catalogue->Cards()) {
    if (!card->withdrawn && card->acquire == "normal") cards.push_back(card.get());
  }
  random.Shuffle(cards);
  int64_t sum = 0;
  for (size_t i = 0; i < deckSize; ++i) sum += Catalogue::StrengthOf(*cards[i]);
  // Exchanges cards of the deck with later ones as long as that brings it nearer.
  for (size_t i = deckSize; i < cards.size() && sum != strength; ++i) {
    const auto missBy = [&](const Catalogue::Card* leaving) {
      return std::abs(sum - Catalogue::StrengthOf(*leaving) + Catalogue::StrengthOf(*cards[i]) - strength);
    };
    const auto leaving = std::ranges::min_element(cards.begin(), cards.begin() + deckSize, {}, missBy);
    if (missBy(*leaving) >= std::abs(sum - strength)) continue;
    sum += Catalogue::StrengthOf(*cards[i]) - Catalogue::StrengthOf(**leaving);
    std::swap(*leaving, cards[i]);
  }
  std::vector<std::string> deck;
  for (size_t i = 0; i < deckSize; ++i) deck.push_back(cards[i]->code);
  return deck;
}

int64_t Robots::StrengthOf(const std::vector<std::string>& deck) const {
  int64_t sum = 0;
  for (const std::string& code : deck) {
    if (const Catalogue::Card* card = catalogue->FindCard(code)) sum += Catalogue::StrengthOf(*card);
  }
  return sum;
}

std::vector<std::string> Robots::CosmeticsAt(int level, const char* type) const {
  std::vector<std::string> keys;
  for (const auto& cosmetic : catalogue->Cosmetics())
    if (cosmetic.type == type && cosmetic.product.empty() && cosmetic.level <= level)
      keys.push_back(cosmetic.key);
  return keys;
}
