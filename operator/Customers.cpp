#include "operator/Customers.h"

#include "engine/data/Records.h"
#include "operator/Message.h"
#include "operator/Store.h"
#include "operator/database/RealtimeDatabase.h"

namespace {

constexpr int64_t mostTradeTokens = 10, day = 24 * 3600 * 1000;

constexpr struct {
  const char* currency;
  int64_t amount;
} startingBalances[] = {
    {Customers::coins, 1000},
    {Customers::gems, 50},
    {Customers::spins, 1},
    {Customers::goldSpins, 0},
    {Customers::tradeTokens, 5},
    {Customers::seasonPoints, 0},
    {"6000", 3},  // generators, slow to instant
    {"6001", 1},
    {"6002", 0},
    {"6003", 0},
    {"6500", 0},  // deck slots bought
};

Json NewProfile(const Json& levels) {
  Json profile = {{"level", 1}, {"xp", 0}, {"xpp", 0}, {"onlineV2", 0}, {"botDifficulty", 0.1}};
  if (levels.is_array() && levels.size() > 1) {
    profile["rank"] = levels[0].value("rank", "");
    profile["xpThreshold"] = levels[1].value("xp_threshold", 0);
  }
  return profile;
}

}  // namespace

Customers::Customers(Store& store, RealtimeDatabase& database) : store(store), database(database) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS customer (
      id INTEGER PRIMARY KEY AUTOINCREMENT, uid TEXT NOT NULL UNIQUE, nickname TEXT UNIQUE COLLATE NOCASE,
      email TEXT NOT NULL DEFAULT '', locale TEXT NOT NULL DEFAULT '', created INTEGER NOT NULL);
    INSERT OR IGNORE INTO sqlite_sequence (rowid, name, seq)
      SELECT 1, 'customer', 100000 WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'customer');
    CREATE TABLE IF NOT EXISTS balance (
      customer INTEGER NOT NULL, currency TEXT NOT NULL, amount INTEGER NOT NULL CHECK (amount >= 0),
      PRIMARY KEY (customer, currency)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS follow (
      follower INTEGER NOT NULL, followed INTEGER NOT NULL, since INTEGER NOT NULL,
      PRIMARY KEY (follower, followed)) WITHOUT ROWID;
    DROP INDEX IF EXISTS followByFollowed;
    CREATE INDEX IF NOT EXISTS followByTime ON follow (followed, since))");
  store.DefineColumn("customer", "xp", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("customer", "seen", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("customer", "device", "TEXT NOT NULL DEFAULT ''");  // that they signed in on last
  // The account is deleted: 1 until all has gone with it, then 2.
  store.DefineColumn("customer", "hasLeft", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("customer", "tokensOfDay", "INTEGER NOT NULL DEFAULT 0");
  store.Define(R"(
    CREATE INDEX IF NOT EXISTS customerByXp ON customer (xp);
    CREATE INDEX IF NOT EXISTS customerWhoLeaves ON customer (id) WHERE hasLeft = 1;
    CREATE INDEX IF NOT EXISTS deviceByPlayer ON node (value) WHERE path BETWEEN 'device' AND 'devicf')");
}

std::string Customers::IdOf(const std::string& uid) {
  const auto id = store.Value<int64_t>("SELECT id FROM customer WHERE uid = ?", uid);
  return id ? std::to_string(*id) : "";
}

std::string Customers::Enter(const std::string& uid, int64_t now) {
  if (std::string known = IdOf(uid); !known.empty()) return known;
  store.Run("INSERT INTO customer (uid, created, tokensOfDay) VALUES (?, ?, ?)", uid, now, now / day);
  const std::string id = std::to_string(store.LastId());
  for (const auto& [currency, amount] : startingBalances) Pay(id, currency, amount);
  database.Write(DataPath("cust_profiles/" + id), NewProfile(database.Read(DataPath("level"))), now);
  database.Write(DataPath("status_user/" + uid), {{"reward", {{"level", false}}}}, now);
  for (const auto& welcome : welcomes) welcome(id, now);
  return id;
}

void Customers::Leave(const std::string& uid, int64_t now) {
  const std::string id = IdOf(uid);
  if (id.empty()) return;
  for (const auto& farewell : farewells) farewell(id, now);
  for (const std::string& device : DevicesGreeting(id))
    database.Write(DataPath("device/" + device), nullptr, now);
  RemoveBelongings({uid, id}, now);
  store.Run(
      R"(UPDATE customer SET nickname = NULL, nameColour = '', email = '', locale = '', device = '', xp = 0,
                 showsDeck = 0, hasLeft = 2 - EXISTS (
           SELECT 1 FROM alert WHERE sender = customer.id
           UNION ALL SELECT 1 FROM follow WHERE followed = customer.id
           UNION ALL SELECT 1 FROM trade WHERE recipient = customer.id AND state = 0
           UNION ALL SELECT 1 FROM node WHERE value = '"' || customer.id || '"'
             AND path BETWEEN 'device' AND 'devicf' AND path GLOB '*custId')
         WHERE id = ?)",
      id);
}

void Customers::FinishLeaving(int64_t now) {
  if (const auto uid = store.Value<std::string>("SELECT uid FROM customer WHERE hasLeft = 1"))
    Leave(*uid, now);
}

void Customers::RemoveBelongings(const Visitor& player, int64_t now) {
  if (removals.empty())
    store.Each([&](SQLite::Statement& row) { removals.push_back(row.getColumn(0)); },
               R"(SELECT 'DELETE FROM ' || m.name || ' WHERE customer = ?'
                  FROM sqlite_master m JOIN pragma_table_info(m.name) c
                  WHERE m.type = 'table' AND c.name = 'customer' AND c.pk = 1)");
  for (const std::string& removal : removals) store.Run(removal.c_str(), player.customerId);
  for (const DataPath& place : PlacesOf(player)) database.Write(place, nullptr, now);
}

std::vector<std::string> Customers::DevicesGreeting(const std::string& customer) {
  std::vector<std::string> devices;
  store.Each([&](SQLite::Statement& row) { devices.push_back(row.getColumn(0)); },
             R"(SELECT substr(path, 8, instr(substr(path, 8), char(1)) - 1) FROM node
                WHERE value = ? AND path BETWEEN 'device' AND 'devicf' AND path GLOB '*custId' LIMIT 200)",
             JsonText(customer));
  return devices;
}

void Customers::ForgetOthersOn(const std::string& device, const std::string& customer, int64_t now) {
  const DataPath record("device/" + device);
  if (record.Size() == 2 && ValueOr(database.Read(record), "custId", customer) != customer)
    database.Write(record, nullptr, now);
}

std::string Customers::UidOf(const std::string& customer) {
  return store.Value<std::string>("SELECT uid FROM customer WHERE id = ?", customer).value_or("");
}

std::string Customers::NicknameOf(const std::string& customer) {
  return store.Value<std::string>("SELECT nickname FROM customer WHERE id = ?", customer).value_or("");
}

std::string Customers::ShownNameOf(const std::string& customer) {
  const std::string nickname = NicknameOf(customer);
  return nickname.empty() ? "Guest" : nickname;
}

void Customers::Require(const std::string& customer) {
  // The database would take "0100001" for 100001, too.
  if (!store.Has("SELECT 1 FROM customer WHERE id = ?1 AND CAST(id AS TEXT) = ?1", customer))
    throw Refusal(404, "No such customer");
}

bool Customers::HasFriend(const std::string& customer) {
  return store.Has(R"(SELECT 1 FROM follow mine
                      JOIN follow theirs ON theirs.follower = mine.followed AND theirs.followed = mine.follower
                      JOIN customer ON id = mine.followed AND uid NOT LIKE 'robot-%' WHERE mine.follower = ?)",
                   customer);
}

bool Customers::IsProTrader(const std::string& customer, int64_t now) {
  const Json status = database.Read(DataPath("status_user/" + UidOf(customer)));
  return ValueOr(status, "proTrader", false) && now < ValueOr(status, "proTraderTime", int64_t{0});
}

void Customers::FillTradeTokens(const std::string& customer, int64_t now) {
  if (store.Run("UPDATE customer SET tokensOfDay = ?1 WHERE id = ?2 AND tokensOfDay <> ?1", now / day,
                customer))
    store.Run("UPDATE balance SET amount = max(amount, ?) WHERE customer = ? AND currency = ?",
              mostTradeTokens, customer, tradeTokens);
}

void Customers::See(const std::string& customer, int64_t now) {
  store.Run("UPDATE customer SET seen = ? WHERE id = ?", now, customer);
}

std::string Customers::RankOf(const std::string& customer) {
  return ValueOr(database.Read(DataPath("cust_profiles/" + customer)), "rank", "");
}

int Customers::LevelOf(const std::string& customer) {
  return ValueOr(database.Read(DataPath("cust_profiles/" + customer)), "level", 1);
}

int64_t Customers::XpOf(const std::string& customer) {
  return store.Value<int64_t>("SELECT xp FROM customer WHERE id = ?", customer).value_or(0);
}

int64_t Customers::GainXp(const std::string& customer, int64_t xp, int64_t now) {
  const DataPath path("cust_profiles/" + customer);
  const Json profile = database.Read(path), levels = database.Read(DataPath("level"));
  const int64_t total = ValueOr(profile, "xp", int64_t{0}) + xp;
  store.Run("UPDATE customer SET xp = ? WHERE id = ?", total, customer);
  if (xp == 0 || !levels.is_array() || levels.empty()) return total;
  const auto threshold = [&](size_t level) { return ValueOr(levels[level], "xp_threshold", int64_t{0}); };
  size_t next = 1;
  while (next < levels.size() && threshold(next) <= total) ++next;
  const bool isLast = next == levels.size();
  const int64_t from = threshold(next - 1), to = isLast ? from : threshold(next);
  const int level = ValueOr(levels[next - 1], "level", 1);
  const Json changes = {{"xp", total},
                        {"level", level},
                        {"rank", ValueOr(levels[next - 1], "rank", "")},
                        {"xpThreshold", to},
                        {"xpp", isLast ? 100 : (total - from) * 100 / (to - from)}};
  for (const auto& [name, value] : changes.items()) database.Write(path.Child(name), value, now);
  if (rankChanged && changes["rank"] != ValueOr(profile, "rank", "")) rankChanged(customer);
  if (level > ValueOr(profile, "level", 1))
    database.Write(DataPath("status_user/" + UidOf(customer) + "/reward/level"), true, now);
  return total;
}

int64_t Customers::Balance(const std::string& customer, const std::string& currency) {
  return store
      .Value<int64_t>("SELECT amount FROM balance WHERE customer = ? AND currency = ?", customer, currency)
      .value_or(0);
}

Json Customers::Balances(const std::string& customer, const Json& currencies) {
  Json balances = Json::object();
  const auto add = [&](const std::string& currency, int64_t amount) {
    balances[currency] =
        currency == tradeTokens ? Json{{"balance", amount}, {"max", mostTradeTokens}} : Json(amount);
  };
  if (currencies.size() > 50) throw BadRequest("There are fewer currencies");
  if (currencies.is_array() && !currencies.empty()) {
    for (const Json& currency : currencies) {
      const std::string id = currency.is_string() ? currency.get<std::string>() : JsonText(currency);
      add(id, Balance(customer, id));
    }
  } else {
    store.Each([&](SQLite::Statement& row) { add(row.getColumn(0), row.getColumn(1).getInt64()); },
               "SELECT currency, amount FROM balance WHERE customer = ?", customer);
  }
  return balances;
}

void Customers::Pay(const std::string& customer, const std::string& currency, int64_t amount) {
  if (amount < 0) throw BadRequest("A payment can't be negative");
  store.Run(R"(INSERT INTO balance VALUES (?, ?, ?)
               ON CONFLICT DO UPDATE SET amount = amount + excluded.amount)",
            customer, currency, amount);
  PossessionsChanged(customer);
}

void Customers::Charge(const std::string& customer, const std::string& currency, int64_t amount) {
  if (amount < 0) throw BadRequest("A price can't be negative");
  if (!store.Run("UPDATE balance SET amount = amount - ? WHERE customer = ? AND currency = ? AND amount >= ?",
                 amount, customer, currency, amount) &&
      amount > 0)
    throw Refusal(notEnoughCurrency, "Not enough of currency " + currency);
  PossessionsChanged(customer);
}

void Customers::PossessionsChanged(const std::string& customer) {
  database.Count(DataPath("possessions/" + customer));
}

void Customers::AllPossessionsChanged() { database.CountAll(DataPath("possessions")); }
