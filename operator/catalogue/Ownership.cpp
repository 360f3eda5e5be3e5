#include "operator/catalogue/Ownership.h"

#include <algorithm>

#include "operator/Customers.h"
#include "operator/Message.h"
#include "operator/Store.h"

Ownership::Ownership(Store& store, Customers& customers, std::shared_ptr<const Catalogue> catalogue)
    : store(store), customers(customers), catalogue(std::move(catalogue)) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS ownedCard (
      customer INTEGER NOT NULL, card INTEGER NOT NULL, count INTEGER NOT NULL, locked INTEGER NOT NULL,
      protected INTEGER NOT NULL, trading INTEGER NOT NULL, fusing INTEGER NOT NULL,
      received INTEGER NOT NULL, modified INTEGER NOT NULL, PRIMARY KEY (customer, card)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ownedCardByTime ON ownedCard (customer, modified);
    CREATE TABLE IF NOT EXISTS ownedCosmetic (
      customer INTEGER, key TEXT, PRIMARY KEY (customer, key)) WITHOUT ROWID)");
}

// From every album the first five common cards and the first rare one, and three copies of the very first:
// enough for decks of many kinds, and for a first look at crafting.
void Ownership::Welcome(const std::string& customer, int64_t now) {
  constexpr int commonCards = 5, rareCards = 1, firstCopies = 3;
  std::unordered_map<std::string, int> common, rare;
  for (const auto& card : catalogue->Cards()) {
    if (card->withdrawn || card->acquire != "normal" || card->tier > 1) continue;
    const std::string& album = card->collection->album;
    int& given = card->tier == 0 ? common[album] : rare[album];
    if (given == (card->tier == 0 ? commonCards : rareCards)) continue;
    const bool first = card->tier == 0 && given == 0;
    ++given;
    ChangeCards(customer, card->id, {.count = first ? firstCopies : 1}, now);
  }
}

Ownership::Copies Ownership::Cards(const std::string& customer, int card) const {
  Copies copies;
  store.Each(
      [&](SQLite::Statement& row) {
        copies = {row.getColumn(0), row.getColumn(1), row.getColumn(2), row.getColumn(3), row.getColumn(4)};
      },
      "SELECT count, locked, protected, trading, fusing FROM ownedCard WHERE customer = ? AND card = ?",
      customer, card);
  return copies;
}

void Ownership::ChangeCards(const std::string& customer, int card, const Copies& change, int64_t now) {
  const Catalogue::Card* known = catalogue->FindCard(card);
  if (!known) throw Refusal(404, "No such card");
  const Copies had = Cards(customer, card);
  const Copies has = {had.count + change.count, had.locked + change.locked,
                      had.protectedCopies + change.protectedCopies, had.trading + change.trading,
                      had.fusing + change.fusing};
  const int reasons = has.protectedCopies + has.trading + has.fusing;
  if (std::min({has.protectedCopies, has.trading, has.fusing}) < 0 || has.locked < reasons || has.Free() < 0)
    throw Refusal(409, "The player doesn't have these copies to give: " + known->code);

  // A game asks for what changed after the last moment it knows, so no two changes may share one.
  const auto last =
      store.Value<int64_t>("SELECT max(modified) FROM ownedCard WHERE customer = ?", customer).value_or(0);
  const int64_t modified = std::max(now, last + 1);
  store.Run(R"(INSERT INTO ownedCard VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)
               ON CONFLICT DO UPDATE SET count = excluded.count, locked = excluded.locked,
                 protected = excluded.protected, trading = excluded.trading, fusing = excluded.fusing,
                 received = CASE WHEN count = 0 THEN excluded.received ELSE received END,
                 modified = excluded.modified)",
            customer, card, has.count, has.locked, has.protectedCopies, has.trading, has.fusing, now,
            modified);
  customers.PossessionsChanged(customer);
  if (lost && had.count > 0 && has.count == 0) lost(customer, card, now);

  // The progress towards a fusion is told with the card that it makes, owned or not.
  if (!known->usedIn) return;
  store.Run(R"(INSERT INTO ownedCard VALUES (?, ?, 0, 0, 0, 0, 0, 0, ?)
               ON CONFLICT DO UPDATE SET modified = excluded.modified)",
            customer, catalogue->FindCard(known->usedIn->makes)->id, modified + 1);
}

void Ownership::TellOfFusions(int64_t now) {
  Json fusions = Json::array();
  for (const auto& card : catalogue->Cards())
    if (card->madeBy) fusions.push_back(card->id);
  store.Run(R"(INSERT INTO ownedCard
               SELECT customer, value, 0, 0, 0, 0, 0, 0, max(next, ?)
               FROM (SELECT customer, max(modified) + 1 next FROM ownedCard GROUP BY customer), json_each(?)
               WHERE true ON CONFLICT DO UPDATE SET modified = excluded.modified)",
            now, JsonText(fusions));
  customers.AllPossessionsChanged();
}

Json Ownership::CardSummary(const std::string& customer, int64_t after) const {
  Json cards = Json::object();
  int64_t newest = after;
  store.Each(
      [&](SQLite::Statement& row) {
        const auto number = [&](int column) { return row.getColumn(column).getInt64(); };
        newest = std::max(newest, number(7));
        const Catalogue::Card* card = catalogue->FindCard(row.getColumn(0).getInt());
        if (!card) return;
        Json fusion = FusionProgress(customer, *card);
        AppendMember(cards, std::to_string(card->id),
                     Json::array({number(1), number(2), number(3), number(4), number(5), std::move(fusion),
                                  number(6), number(7)}));
      },
      R"(SELECT card, count, locked, protected, trading, fusing, received, modified FROM ownedCard
         WHERE customer = ? AND modified > ? ORDER BY modified, card)",
      customer, after);
  return {{"maxTimestamp", newest}, {"cards", std::move(cards)}};
}

Json Ownership::FusionProgress(const std::string& customer, const Catalogue::Card& card) const {
  if (!card.madeBy) return Json::object();
  int need = 0, have = 0;
  for (const auto& [code, copies] : card.madeBy->from) {
    need += copies;
    have += std::min(copies, Cards(customer, catalogue->FindCard(code)->id).Free());
  }
  if (isFusing && isFusing(customer, card.madeBy->id)) have = need;  // it only has to be claimed
  return {{"fuseReady", {{std::to_string(card.madeBy->id), {{"need", need}, {"have", have}}}}}};
}

const Catalogue::Cosmetic* Ownership::FindCosmetic(const std::string& key) const {
  const auto& all = catalogue->Cosmetics();
  const auto found = std::ranges::find(all, key, &ContentCosmetic::key);
  return found == all.end() ? nullptr : &*found;
}

void Ownership::GiveCosmetic(const std::string& customer, const std::string& key) {
  if (!FindCosmetic(key)) throw Refusal(404, "No such cosmetic");
  store.Run("INSERT OR IGNORE INTO ownedCosmetic VALUES (?, ?)", customer, key);
}

bool Ownership::HasCosmetic(const std::string& customer, const std::string& key) const {
  const Catalogue::Cosmetic* cosmetic = FindCosmetic(key);
  return cosmetic && (cosmetic->category == "Classic" ||
                      (cosmetic->level > 0 && customers.LevelOf(customer) >= cosmetic->level) ||
                      store.Has("SELECT 1 FROM ownedCosmetic WHERE customer = ? AND key = ?", customer, key));
}

Json Ownership::Cosmetics(const std::string& customer) const {
  Json keys = Json::array();
  for (const auto& cosmetic : catalogue->Cosmetics())
    if (cosmetic.category != "Classic" && HasCosmetic(customer, cosmetic.key)) keys.push_back(cosmetic.key);
  return keys;
}

bool Ownership::HasCosmetic(const std::string& customer, const std::string& key,
                            std::string_view type) const {
  const Catalogue::Cosmetic* cosmetic = FindCosmetic(key);
  return cosmetic && cosmetic->type == type && HasCosmetic(customer, key);
}
