#include "operator/Workshop.h"

#include <algorithm>

#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Message.h"
#include "operator/Store.h"
#include "operator/catalogue/Ownership.h"

namespace {

constexpr size_t cardsForOne = 9;
constexpr int64_t hour = 3600;

// What nine cards become depends on their rarities together.
struct Recipe {
  int formula, tier;
  int leastRarity;  // of all nine, added up
  int64_t seconds;
  const char *output, *picture;
};
constexpr int limitedTier = 4;
constexpr Recipe recipes[] = {{104, limitedTier, 24, 12 * hour, "Limited card", "limited"},
                              {103, 3, 14, 8 * hour, "Legendary card", "legendary"},
                              {102, 2, 6, 4 * hour, "Epic card", "epic"},
                              {101, 1, 0, 2 * hour, "Rare card", "rare"}};

struct Generator {
  int currency;
  double multiplier;  // of the time
  const char *name, *speed;
};
constexpr Generator generators[] = {{6000, 1, "Generator", "Speed 1x"},
                                    {6001, 0.5, "Fast generator", "Speed 2x"},
                                    {6002, 0.25, "Very fast generator", "Speed 4x"},
                                    {6003, 0, "Instant generator", "At once"}};

constexpr const char* freeSlot = "Free";
constexpr const char* paidSlots[] = {"Second", "Third", "Fourth"};

const Recipe* RecipeOf(int64_t formula) {
  const auto* found = std::ranges::find(recipes, formula, &Recipe::formula);
  return found == std::end(recipes) ? nullptr : found;
}

const Generator& GeneratorOf(int currency) {
  const auto* found = std::ranges::find(generators, currency, &Generator::currency);
  if (found == std::end(generators)) throw BadRequest("No such generator");
  return *found;
}

std::string PictureKey(const char* name) { return std::string("icon_craft") + name; }

std::string SlotOfFusion(int64_t formula) { return "Fusion " + std::to_string(formula); }

}  // namespace

Workshop::Workshop(Store& store, Ownership& ownership, Customers& customers,
                   std::shared_ptr<const Catalogue> catalogue)
    : store(store), ownership(ownership), customers(customers), catalogue(std::move(catalogue)) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS craftingJob (
      id INTEGER PRIMARY KEY AUTOINCREMENT, customer INTEGER NOT NULL, slot TEXT NOT NULL,
      formula INTEGER NOT NULL, generator INTEGER NOT NULL, initiated INTEGER NOT NULL, ready INTEGER NOT NULL,
      cards TEXT NOT NULL, UNIQUE (customer, slot)))");
  ownership.isFusing = [this](const std::string& customer, int64_t formula) {
    return InSlot(customer, SlotOfFusion(formula)).has_value();
  };
}

// --- Jobs ---

std::vector<Workshop::Job> Workshop::JobsOf(const std::string& customer, int64_t now) const {
  std::vector<Job> jobs;
  store.Each(
      [&](SQLite::Statement& row) {
        jobs.push_back({.id = row.getColumn(0),
                        .formula = row.getColumn(1),
                        .initiated = row.getColumn(2),
                        .ready = row.getColumn(3),
                        .generator = row.getColumn(4),
                        .slot = row.getColumn(5).getString(),
                        .cards = ParseJson(row.getColumn(6).getString())});
        if (Job& job = jobs.back(); job.initiated > now) job.initiated = job.ready = now;
      },
      "SELECT id, formula, initiated, ready, generator, slot, cards FROM craftingJob WHERE customer = ?",
      customer);
  return jobs;
}

Workshop::Job Workshop::Find(const std::string& customer, int64_t id, int64_t now) const {
  for (Job& job : JobsOf(customer, now))
    if (job.id == id) return std::move(job);
  throw Refusal(404, "No such job");
}

std::optional<Workshop::Job> Workshop::InSlot(const std::string& customer, const std::string& slot,
                                              int64_t now) const {
  for (Job& job : JobsOf(customer, now))
    if (job.slot == slot) return std::move(job);
  return {};
}

Json Workshop::Describe(const Job& job) {
  const Recipe* recipe = RecipeOf(job.formula);
  Json description = {{"fusionId", job.id},
                      {"formulaId", job.formula},
                      {"dateInitiated", job.initiated},
                      {"dateReady", job.ready},
                      {"input", {{"card_model", job.cards}}},
                      {"output", recipe ? recipe->output : "Fusion card"},
                      {"outputImage", recipe ? PictureKey(recipe->picture) : ""},
                      {"timeFactorText", GeneratorOf(job.generator ? job.generator : 6000).speed}};
  if (job.generator) description["earlyCompletionPaid"] = {{std::to_string(job.generator), 1}};
  return description;
}

Json Workshop::Slots(const std::string& customer, int64_t now) const {
  Json slots = Json::array();
  const auto add = [&](const std::string& name, int leastGenerator) {
    const auto job = InSlot(customer, name, now);
    slots.push_back({{"name", name}, {"minEcc", leastGenerator}, {"fusion", job ? Describe(*job) : Json()}});
  };
  add(freeSlot, 0);
  for (const char* name : paidSlots) add(name, generators[0].currency);
  return slots;
}

Json Workshop::Jobs(const std::string& customer, int64_t now) const {
  Json jobs = Json::array();
  for (const Job& job : JobsOf(customer, now)) jobs.push_back(Describe(job));
  return jobs;
}

Json Workshop::Start(const std::string& customer, Job job, int64_t now) {
  ChangeCards(customer, job, 0, 1, now);
  store.Run(R"(INSERT INTO craftingJob (customer, slot, formula, generator, initiated, ready, cards)
               VALUES (?, ?, ?, ?, ?, ?, ?))",
            customer, job.slot, job.formula, job.generator, now, job.ready, JsonText(job.cards));
  return {{"fusionId", store.LastId()}, {"dateInitiated", now}, {"dateReady", job.ready}};
}

// For every copy in the job.
void Workshop::ChangeCards(const std::string& customer, const Job& job, int owned, int busy, int64_t now) {
  for (const auto& [card, copies] : job.cards.items()) {
    const int count = static_cast<int>(copies.size());
    ownership.ChangeCards(customer, std::stoi(card),
                          {.count = owned * count, .locked = busy * count, .fusing = busy * count}, now);
  }
}

// --- Nine duplicates ---

Json Workshop::Match(const std::vector<std::string>& codes) const {
  if (codes.size() != cardsForOne) throw BadRequest("Crafting takes nine cards");
  int rarity = 0;
  for (const std::string& code : codes) {
    const Catalogue::Card* card = catalogue->FindCard(code);
    if (!card || card->tier > 3 || card->acquire != "normal")
      throw BadRequest("Not a card for crafting: " + code);
    rarity += card->tier;
  }
  const Recipe& recipe = *std::ranges::find_if(recipes, [&](auto& one) { return rarity >= one.leastRarity; });
  Json speeds = Json::object();
  for (const Generator& generator : generators)
    speeds[std::to_string(generator.currency)] = {{"name", generator.name},
                                                  {"multiplier", generator.multiplier}};
  return {{"formulaId", recipe.formula},
          {"fuseTime", recipe.seconds},
          {"output",
           {{"wild",
             {{"plainText", recipe.output},
              {"image", PictureKey(recipe.picture)},
              {"border", PictureKey(recipe.picture) + "border"},
              {"rarityTier", recipe.tier}}}}},
          {"earlyCompletionCode", std::move(speeds)}};
}

Json Workshop::Craft(const std::string& customer, int64_t formula, const std::vector<std::string>& codes,
                     int generator, int64_t now) {
  const Json match = Match(codes);
  if (match.at("formulaId") != formula) throw BadRequest("These cards make something else");
  Job job{.formula = formula, .generator = generator, .cards = Json::object()};
  if (generator == 0) {
    job.slot = freeSlot;
  } else {
    const auto* slot = std::ranges::find_if(paidSlots, [&](auto* name) { return !InSlot(customer, name); });
    if (slot != std::end(paidSlots)) job.slot = *slot;
    customers.Charge(customer, std::to_string(generator), 1);
  }
  if (job.slot.empty() || InSlot(customer, job.slot)) throw Refusal(409, "No slot is free");
  const double multiplier = generator == 0 ? 1 : GeneratorOf(generator).multiplier;
  job.ready = now + static_cast<int64_t>(match.at("fuseTime").get<double>() * multiplier) * 1000;
  for (size_t i = 0; i < codes.size(); ++i)
    job.cards[std::to_string(catalogue->FindCard(codes[i])->id)].push_back(i + 1);
  return Start(customer, std::move(job), now);
}

void Workshop::Cancel(const std::string& customer, int64_t id, int64_t now) {
  const Job job = Find(customer, id, now);
  if (now >= job.ready) throw Refusal(409, "The card is ready");
  ChangeCards(customer, job, 0, -1, now);
  if (job.generator) customers.Pay(customer, std::to_string(job.generator), 1);
  store.Run("DELETE FROM craftingJob WHERE id = ?", id);
}

const Catalogue::Card& Workshop::Draw(int64_t formula) const {
  const Recipe* recipe = RecipeOf(formula);
  if (!recipe) return CardMadeBy(formula);
  std::vector<const Catalogue::Card*> possible;
  for (const auto& card : catalogue->Cards()) {
    const bool fits =
        recipe->tier == limitedTier
            ? card->acquire == "limited"
            : card->tier == recipe->tier && (card->acquire == "normal" || card->acquire == "crafted");
    if (fits && !card->withdrawn) possible.push_back(card.get());
  }
  if (possible.empty()) throw DataError("nothing to craft");
  return *Chance().Pick(possible);
}

Json Workshop::Claim(const std::string& customer, int64_t id, int64_t now) {
  const Job job = Find(customer, id, now);
  if (now < job.ready) throw Refusal(409, "The card isn't ready yet");
  const Catalogue::Card& card = Draw(job.formula);
  store.Run("DELETE FROM craftingJob WHERE id = ?", id);
  ChangeCards(customer, job, -1, -1, now);
  ownership.ChangeCards(customer, card.id, {.count = 1}, now);
  const int64_t xp = 10 * (card.tier + 1);
  return {{"dateInitiated", job.initiated},
          {"dateCompleted", now},
          {"xp", xp},
          {"xpTotal", customers.GainXp(customer, xp, now)},
          {"backgroundImage", "background_" + card.collection->album},
          {"products",
           {{"card_model", {{std::to_string(card.id), Json::array({1})}}}, {"currency", Json::object()}}}};
}

// --- Formulas ---

const Catalogue::Card& Workshop::CardMadeBy(int64_t formula) const {
  for (const auto& card : catalogue->Cards())
    if (card->madeBy && card->madeBy->id == formula) return *card;
  throw Refusal(404, "No such formula");
}

Json Workshop::Formula(const std::string& customer, int64_t formula) const {
  const Catalogue::Card& made = CardMadeBy(formula);
  const bool begun = ownership.isFusing(customer, formula);
  Json ingredients = Json::object();
  for (const auto& [code, copies] : made.madeBy->from) {
    const int card = catalogue->FindCard(code)->id;
    const Ownership::Copies has = ownership.Cards(customer, card);
    ingredients[std::to_string(card)] = {{"protected", has.protectedCopies},
                                         {"available", has.Free() + (begun ? copies : 0)},
                                         {"required", copies}};
  }
  return {{"currency", Json::object()},
          {"card_model", std::move(ingredients)},
          {"product", {{"currency", Json::object()}, {"card_model", {{std::to_string(made.id), 1}}}}},
          {"earlyCompletionCost", Json::object()}};
}

bool Workshop::Takes(const std::string& customer, int64_t formula,
                     const std::map<int, int>& ingredients) const {
  if (ownership.isFusing(customer, formula)) return true;
  std::map<int, int> taken;
  for (const auto& [code, copies] : CardMadeBy(formula).madeBy->from)
    taken[catalogue->FindCard(code)->id] = copies;
  return taken == ingredients;
}

Json Workshop::Fuse(const std::string& customer, int64_t formula, int64_t now) {
  const Catalogue::Card& made = CardMadeBy(formula);
  // One whose claim was lost on the way goes on, so that no ingredients are lost with it.
  if (const auto begun = InSlot(customer, SlotOfFusion(formula), now))
    return {{"fusionId", begun->id}, {"dateInitiated", begun->initiated}, {"dateReady", begun->ready}};
  Job job{.formula = formula, .ready = now, .slot = SlotOfFusion(formula), .cards = Json::object()};
  for (const auto& [code, copies] : made.madeBy->from) {
    Json& list = job.cards[std::to_string(catalogue->FindCard(code)->id)] = Json::array();
    for (int copy = 1; copy <= copies; ++copy) list.push_back(copy);
  }
  return Start(customer, std::move(job), now);
}
