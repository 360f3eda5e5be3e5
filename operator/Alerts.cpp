#include "operator/Alerts.h"

#include <array>

#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Store.h"
#include "operator/database/RealtimeDatabase.h"

namespace {
constexpr int atOnce = 200;     // of one player: everybody waits meanwhile
constexpr int mostKept = 1000;  // for one player
}  // namespace

Alerts::Alerts(Store& store, RealtimeDatabase& database, Customers& customers)
    : store(store), database(database), customers(customers) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS alert (
      id INTEGER PRIMARY KEY AUTOINCREMENT, customer INTEGER NOT NULL, sent INTEGER NOT NULL))");
  store.DefineColumn("alert", "sender", "INTEGER");
  store.DefineColumn("alert", "listing", "TEXT NOT NULL DEFAULT ''");
  store.Define(R"(
    CREATE INDEX IF NOT EXISTS alertBySender ON alert (customer, sender);
    CREATE INDEX IF NOT EXISTS alertFrom ON alert (sender))");
}

std::optional<std::string> Alerts::Find(const std::string& customer, const std::string& sender,
                                        const std::string& listing) const {
  return store.Value<std::string>("SELECT id FROM alert WHERE customer = ? AND sender = ? AND listing = ?",
                                  customer, sender, listing);
}

void Alerts::Settle(const std::string& customer, const std::string& sender, const std::string& listing,
                    int64_t now) {
  const auto id = Find(customer, sender, listing);
  if (!id) return;
  const std::string place = "alert/" + customer + "/" + *id;
  const int type = ValueOr(database.Read(DataPath(place)), "type", 0), settled = 1;
  if (type != TradeOffered && type != TradeCountered && type != FriendRequest) return;
  database.Write(DataPath(place + "/read"), true, now);
  database.Write(DataPath(place + "/status"), settled, now);  // news also to whoever had read it
}

void Alerts::Rename(const std::string& sender, const std::string& nickname, int64_t now) {
  std::vector<std::string> places;
  store.Each(
      [&](SQLite::Statement& row) {
        places.push_back("alert/" + row.getColumn(0).getString() + "/" + row.getColumn(1).getString());
      },
      "SELECT customer, id FROM alert WHERE sender = ? ORDER BY id DESC LIMIT ?", sender, atOnce);
  for (const std::string& place : places)
    if (const DataPath alert(place); !database.Read(alert).is_null())  // else it was removed
      database.Write(alert.Child("nickname"), nickname, now);
}

void Alerts::SettleAllFrom(const std::string& sender, int64_t now) {
  Rename(sender, "", now);
  std::vector<std::array<std::string, 3>> sent;
  store.Each(
      [&](SQLite::Statement& row) {
        sent.push_back({row.getColumn(0), row.getColumn(1), row.getColumn(2)});
      },
      "SELECT id, customer, listing FROM alert WHERE sender = ? ORDER BY id DESC LIMIT ?", sender, atOnce);
  for (const auto& [id, customer, listing] : sent) {
    Settle(customer, sender, listing, now);
    store.Run("UPDATE alert SET sender = NULL WHERE id = ?", id);
  }
}

void Alerts::ForgetOld(const std::string& customer, int64_t now) {
  constexpr int64_t longestKept = 15 * 12 * 3600'000LL;  // seven days and a half
  std::vector<std::string> old;
  store.Each([&](SQLite::Statement& row) { old.push_back(row.getColumn(0)); },
             R"(SELECT id FROM alert WHERE customer = ?1 AND (sent <= ?2 OR id <= (
                  SELECT id FROM alert WHERE customer = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?3))
                ORDER BY id LIMIT ?4)",
             customer, now - longestKept, mostKept, atOnce);
  for (const std::string& id : old) {
    database.Write(DataPath("alert/" + customer + "/" + id), nullptr, now);
    store.Run("DELETE FROM alert WHERE id = ?", id);
  }
}

void Alerts::Send(const std::string& customer, const Alert& alert, int64_t now) {
  ForgetOld(customer, now);  // robots, and many players, never come to do so
  const auto place = [&](const std::string& id) { return DataPath("alert/" + customer + "/" + id); };
  if (alert.type == TaskProgress) {
    store.Run("INSERT INTO alert (customer, sent) VALUES (?, ?)", customer, now);
    const Json record = {
        {"type", alert.type}, {"date", now}, {"task_progress_update", JsonText(alert.tasks)}};
    return database.Write(place(std::to_string(store.LastId())), record, now);
  }
  // Who came with the player's code asks to be a friend, too.
  const std::string subject = alert.type == ReferralUsed ? "referral" : alert.listing;
  if (const auto last = Find(customer, alert.sender, subject)) {
    database.Write(place(*last), nullptr, now);
    store.Run("DELETE FROM alert WHERE id = ?", *last);
  }
  store.Run("INSERT INTO alert (customer, sent, sender, listing) VALUES (?, ?, ?, ?)", customer, now,
            alert.sender, subject);
  database.Write(place(std::to_string(store.LastId())),
                 {{"type", alert.type},
                  {"date", now},
                  {"nickname", customers.NicknameOf(alert.sender)},
                  {"cid", alert.sender},
                  {"lid", alert.listing},
                  {"read", false}},
                 now);
}
