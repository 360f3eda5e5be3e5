#include "operator/Packs.h"

#include <algorithm>
#include <numeric>

#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Message.h"
#include "operator/Store.h"
#include "operator/catalogue/Ownership.h"
#include "operator/database/RealtimeDatabase.h"

namespace {

constexpr int xpByTier[] = {5, 10, 20, 40, 50, 70, 100, 100, 100};

DataPath Unopened(const std::string& customer, int64_t pack) {
  return DataPath("pack/" + customer + "/" + std::to_string(pack));
}

Json Row(const Catalogue::Card& card, size_t place) {
  return {{"id", std::to_string(place + 1)}, {"cmid", std::to_string(card.id)}, {"xp", xpByTier[card.tier]}};
}

// A whole deck, and then what the player has won in the games before.
Json StarterCards(const Catalogue& catalogue, const Json& table, int model) {
  Json rows = Json::array();
  const auto add = [&](const Json& codes) {
    for (const Json& code : codes)
      rows.push_back(Row(*catalogue.FindCard(code.get<std::string>()), rows.size()));
  };
  for (const Json& pack : table.at("packs"))
    if (pack.at("model") == model) add(pack.at("cards"));
  add(table.at("won"));
  return rows;
}

bool Holds(const Json& rows, int card) {
  return std::ranges::any_of(rows, [&](const Json& row) { return row.at("cmid") == std::to_string(card); });
}

}  // namespace

Packs::Packs(Store& store, RealtimeDatabase& database, Ownership& ownership, Customers& customers,
             std::shared_ptr<const Catalogue> catalogue)
    : store(store),
      database(database),
      ownership(ownership),
      customers(customers),
      catalogue(std::move(catalogue)) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS pack (
      id INTEGER PRIMARY KEY AUTOINCREMENT, customer INTEGER NOT NULL, model INTEGER NOT NULL,
      granted INTEGER NOT NULL, rows TEXT);
    CREATE INDEX IF NOT EXISTS packByCustomer ON pack (customer))");
  store.DefineColumn("pack", "xp", "INTEGER NOT NULL DEFAULT 0");
}

int64_t Packs::Grant(const std::string& customer, int model, int64_t now, int xp) {
  store.Run("INSERT INTO pack (customer, model, granted, xp) VALUES (?, ?, ?, ?)", customer, model, now, xp);
  const int64_t pack = store.LastId();
  database.Write(Unopened(customer, pack), {{"id", pack}, {"pmid", model}}, now);
  return pack;
}

Json Packs::Reward(const std::string& customer, int model, const std::string& source, int64_t now, int xp) {
  return {{"pack", {{std::to_string(model), {Grant(customer, model, now, xp)}}}}, {"source", source}};
}

std::string Packs::NameOf(int model) const {
  return ValueOr(database.Read(DataPath("pack_model/" + std::to_string(model))), "name", "");
}

std::string Packs::PictureOf(int model) const {
  return ValueOr(database.Read(DataPath("pack_model/" + std::to_string(model) + "/assets")), "img", "");
}

int Packs::ModelFor(const std::string& album) const {
  const Json models = database.Read(DataPath("pack_model"));
  for (const Json& model : models)
    if (ValueOr(ValueOr(model, "attributes", Json()), "album", "") == album) return ValueOr(model, "id", 0);
  throw DataError("no pack for the album " + album);
}

Json Packs::Open(const std::string& customer, int64_t pack, int64_t now) {
  const auto model = store.Value<int>("SELECT model FROM pack WHERE id = ? AND customer = ?", pack, customer);
  if (!model) throw Refusal(404, "No such pack");
  if (const auto opened = store.Value<std::string>("SELECT rows FROM pack WHERE id = ?", pack))
    return ParseJson(*opened);
  const Json rows = Draw(customer, *model);
  store.Run("UPDATE pack SET rows = ? WHERE id = ?", JsonText(rows), pack);
  database.Write(Unopened(customer, pack), nullptr, now);
  Give(customer, rows, *store.Value<int64_t>("SELECT xp FROM pack WHERE id = ?", pack), now);
  return rows;
}

Json Packs::Draw(const std::string& customer, int model) const {
  const Json contents = database.Read(DataPath("pack_model/" + std::to_string(model) + "/attributes"));
  const bool starter = ValueOr(contents, "starter", false);
  const std::string album = ValueOr(contents, "album", "");
  Json rows =
      starter ? StarterCards(*catalogue, database.Read(DataPath("starter_packs")), model) : Json::array();
  for (int left = starter ? 0 : ValueOr(contents, "cards", 0); left > 0; --left) {
    const Json& odds = contents.at("odds");
    const std::string special = rows.empty() ? ValueOr(contents, "special", "") : "";
    const int leastTier = left == 1 ? ValueOr(contents, "atLeast", 0) : 0;
    int drawn = special.empty() ? DrawCard(album, odds, leastTier) : SpecialCard(customer, special);
    // No card twice, as long as there is another one.
    for (int tries = 0; tries < 100 && Holds(rows, drawn); ++tries) drawn = DrawCard(album, odds, leastTier);
    rows.push_back(Row(*catalogue->FindCard(drawn), rows.size()));
  }
  for (const auto& [currency, range] : ValueOr(contents, "currencies", Promise::Currencies()))
    if (const int amount = Chance().Int(range.at(0), range.at(1) + 1); amount > 0)
      rows.push_back(
          {{"id", std::to_string(rows.size() + 1)}, {"curid", currency}, {"qty", std::to_string(amount)}});
  return rows;
}

Packs::Promise Packs::PromiseOf(int model) const {
  const Json contents = database.Read(DataPath("pack_model/" + std::to_string(model) + "/attributes"));
  Promise promise{.cards = ValueOr(contents, "cards", 0),
                  .atLeast = ValueOr(contents, "atLeast", 0),
                  .chances = FromJson<std::vector<double>>(contents.at("odds")),
                  .album = ValueOr(contents, "album", ""),
                  .currencies = ValueOr(contents, "currencies", Promise::Currencies())};
  const auto cards = CardsByTier(promise.album, promise.chances.size(), 0);
  for (size_t tier = 0; tier < cards.size(); ++tier)
    if (cards[tier].empty()) promise.chances[tier] = 0;
  const double all = std::reduce(promise.chances.begin(), promise.chances.end());
  for (double& chance : promise.chances) chance *= 100 / all;
  return promise;
}

std::vector<std::vector<int>> Packs::CardsByTier(const std::string& album, size_t tiers,
                                                 int leastTier) const {
  std::vector<std::vector<int>> cards(tiers);
  for (const auto& card : catalogue->Cards()) {
    const auto tier = static_cast<size_t>(card->tier);
    if (card->withdrawn || card->acquire != "normal" || tier >= cards.size() || card->tier < leastTier)
      continue;
    if (album.empty() || card->collection->album == album) cards[tier].push_back(card->id);
  }
  return cards;
}

int Packs::DrawCard(const std::string& album, const Json& odds, int leastTier) const {
  const auto cards = CardsByTier(album, odds.size(), leastTier);
  double all = 0;
  for (size_t tier = 0; tier < cards.size(); ++tier)
    all += cards[tier].empty() ? 0 : odds[tier].get<double>();
  double drawn = Chance().Fraction() * all;
  const std::vector<int>* last = nullptr;
  for (size_t tier = 0; tier < cards.size(); ++tier) {
    if (cards[tier].empty() || odds[tier].get<double>() <= 0) continue;
    last = &cards[tier];
    drawn -= odds[tier].get<double>();
    if (drawn < 0) break;
  }
  if (!last) throw DataError("a pack without possible cards");
  return Chance().Pick(*last);
}

int Packs::SpecialCard(const std::string& customer, const std::string& source) const {
  std::vector<int> all, missing;
  for (const auto& card : catalogue->Cards()) {
    if (card->withdrawn || card->acquire != source) continue;
    all.push_back(card->id);
    if (ownership.Cards(customer, card->id).count == 0) missing.push_back(card->id);
  }
  if (all.empty()) throw DataError("no cards from: " + source);
  return Chance().Pick(missing.empty() ? all : missing);
}

void Packs::Give(const std::string& customer, const Json& rows, int64_t xp, int64_t now) {
  for (const Json& row : rows) {
    if (const std::string card = ValueOr(row, "cmid", ""); !card.empty())
      ownership.ChangeCards(customer, std::stoi(card), {.count = 1}, now);
    if (const std::string currency = ValueOr(row, "curid", ""); !currency.empty())
      customers.Pay(customer, currency, std::stoll(ValueOr(row, "qty", "0")));
    xp += ValueOr(row, "xp", 0);
  }
  customers.GainXp(customer, xp, now);
}
