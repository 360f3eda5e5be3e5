#include "operator/trading/TradingBoard.h"

#include "engine/data/Records.h"
#include "operator/Limits.h"
#include "operator/Store.h"
#include "operator/catalogue/Ownership.h"
#include "operator/database/RealtimeDatabase.h"

namespace {

constexpr size_t longestPost = 500;  // whoever opens the board loads all of them
// The game waits for five minutes, by a clock that may differ by seconds.
constexpr int64_t pauseBetweenPosts = 290'000, slowestClock = 5'000;

int KindOf(const Json& post) { return ValueOr(post, "message", -1); }
int CardOf(const Json& post) { return ValueOr(ValueOr(post, "data", Json()), "cmid", 0); }

}  // namespace

TradingBoard::TradingBoard(Store& store, RealtimeDatabase& database, Ownership& ownership)
    : store(store), database(database), ownership(ownership) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS post (
      place TEXT PRIMARY KEY, customer INTEGER NOT NULL, kind INTEGER NOT NULL, card INTEGER NOT NULL,
      posted INTEGER NOT NULL) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS postByCustomer ON post (customer, posted))");
  store.DefineColumn("post", "isNewcomers", "INTEGER NOT NULL DEFAULT 0");
  ownership.lost = [this](const std::string& customer, int card, int64_t now) {
    End(Offer, customer, card, now);
  };
}

bool TradingBoard::Take(const std::string& customer, bool isNewcomer, const DataPath& place, const Json& post,
                        int64_t now) {
  const int64_t age = now - ValueOr(post, "time", int64_t{0});  // the game lets the operator put in the time
  const int kind = KindOf(post);
  if (age < 0 || age > slowestClock || kind < 0 || kind > LookForFriends) return false;
  if (JsonText(post).size() > longestPost) return false;
  if (kind == Offer && ownership.Cards(customer, CardOf(post)).count == 0) return false;
  if (store.Has("SELECT 1 FROM post WHERE customer = ? AND kind = ? AND posted BETWEEN ? AND ?", customer,
                kind, now - pauseBetweenPosts, now))
    return false;
  Keep(customer, place.Text(), post, now, isNewcomer);
  std::vector<std::string> old;
  const auto add = [&](SQLite::Statement& row) { old.push_back(row.getColumn(0)); };
  store.Each(add, "SELECT place FROM post WHERE customer = ? ORDER BY posted DESC LIMIT -1 OFFSET ?",
             customer, limits::mostPostsOfOne);
  store.Each(add, "SELECT place FROM post WHERE isNewcomers = ? ORDER BY posted DESC LIMIT -1 OFFSET ?",
             isNewcomer, isNewcomer ? limits::mostPostsOfNewcomers : limits::mostPostsOfOthers);
  for (const std::string& each : old) Remove(each, now);
  return true;
}

void TradingBoard::Post(const std::string& customer, int64_t place, const Json& post, int64_t now) {
  const std::string path =
      fmt::format("basecamp/general/{}{}", KindOf(post) == LookForFriends ? "seeker" : "trader", place);
  database.Write(DataPath(path), post, now);
  Keep(customer, path, post, now);
}

void TradingBoard::Rename(const std::string& customer, const std::string& nickname, int64_t now) {
  for (const std::string& place : PlacesBy(customer))
    if (const DataPath post(place); !database.Read(post).is_null())  // else the player has taken it back
      database.Write(post.Child("nickname"), nickname, now);
}

void TradingBoard::RemoveAllOf(const std::string& customer, int64_t now) {
  for (const std::string& place : PlacesBy(customer)) Remove(place, now);
}

void TradingBoard::End(Kind kind, const std::string& customer, int card, int64_t now) {
  std::vector<std::string> ended;
  store.Each([&](SQLite::Statement& row) { ended.push_back(row.getColumn(0)); },
             "SELECT place FROM post WHERE customer = ? AND card = ? AND kind = ?", customer, card,
             static_cast<int>(kind));
  for (const std::string& place : ended) Remove(place, now);
}

std::vector<std::string> TradingBoard::PlacesBy(const std::string& customer) const {
  std::vector<std::string> places;
  store.Each([&](SQLite::Statement& row) { places.push_back(row.getColumn(0)); },
             "SELECT place FROM post WHERE customer = ?", customer);
  return places;
}

void TradingBoard::Keep(const std::string& customer, const std::string& place, const Json& post, int64_t now,
                        bool isNewcomer) {
  store.Run("INSERT OR REPLACE INTO post VALUES (?, ?, ?, ?, ?, ?)", place, customer, KindOf(post),
            CardOf(post), now, isNewcomer);
}

void TradingBoard::Remove(const std::string& place, int64_t now) {
  database.Write(DataPath(place), nullptr, now);
  store.Run("DELETE FROM post WHERE place = ?", place);
}
