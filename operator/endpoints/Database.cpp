#include <functional>

#include "engine/data/Records.h"
#include "operator/Blocks.h"
#include "operator/Limits.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

Visitor VisitorOf(const Call& call) { return {call.uid, call.customerId}; }
DataPath PathOf(const Call& call) { return DataPath(call.Part("path")); }

// What a player wants to have stored. A match's transcript is the longest by far.
Json ValueOf(const Call& call) {
  constexpr size_t longest = 64 << 10, longestTranscript = 256 << 10;
  const bool isTranscript = call.Part("path").starts_with("gameLog/transcript/");
  if (call.request.body.size() > (isTranscript ? longestTranscript : longest))
    throw Refusal(413, "Too much to store", {}, 413);
  return call.Body();
}

std::string TagOf(const std::string& text) { return std::to_string(std::hash<std::string>{}(text)); }

Response Value(std::string text) {
  Response response(std::move(text), "application/json");
  response.headers["ETag"] = TagOf(response.body);
  return response;
}

Response Read(Call& call) {
  RealtimeDatabase& database = call.host.database;
  if (call.Query("shallow") == "true") return database.ReadShallow(VisitorOf(call), PathOf(call));
  return Value(database.ReadText(VisitorOf(call), PathOf(call)));
}

// With "If-Match", the value is only set when the present one has that tag; if not, it is sent back with
// its own tag and status 412, so that a transaction can try again.
Response Set(Call& call) {
  RealtimeDatabase& database = call.host.database;
  if (const auto tag = call.request.headers.find("If-Match"); tag != call.request.headers.end()) {
    Response present = Value(database.ReadText(VisitorOf(call), PathOf(call)));
    if (present.headers["ETag"] != tag->second) {
      present.status = 412;
      return present;
    }
  }
  database.Write(VisitorOf(call), PathOf(call), ValueOf(call), call.now);
  return Json(true);
}

// Phones open and close the days in which a new player may enter a friend's code. One whose clock is wrong
// would close them for ever, so it is told to try again another time.
bool AcceptsReferralDays(Operator& host, const std::string& customer, const std::string& name,
                         const Json& value) {
  constexpr const char* end = "enter_referral_code_timestamp";
  const int64_t now = host.Now() / 1000;
  if (name == end) return value.is_number_integer() && value > now;
  if (name != "enter_referral_code_enabled_status" || value != false) return true;
  return ValueOr(host.database.Read(DataPath("cust_profiles/" + customer)), end, int64_t{0}) <= now ||
         host.store.Has("SELECT 1 FROM referral WHERE newcomer = ?", customer);
}

// Everybody reports a name once, and takes back their own report only.
bool IsOwnReport(Operator& host, const std::string& customer, const DataPath& record, const Json& before,
                 const Json& after) {
  const auto count = [](const Json& value) { return value.is_null() ? 0 : value.get<int64_t>(); };
  if (customer.empty() || count(before) == count(after)) return !customer.empty();
  return host.store.Run(count(after) > count(before) ? "INSERT OR IGNORE INTO report VALUES (?, ?)"
                                                     : "DELETE FROM report WHERE name = ? AND customer = ?",
                        record.Text(), customer) > 0;
}

// Each message rings on the other one's phone. Those whom a player doesn't follow share a little room there,
// and newcomers, who may be an army, still less: most of it is for friends.
bool MayRing(Operator& host, const std::string& customer, const std::string& other) {
  if (host.store.Has("SELECT 1 FROM follow WHERE follower = ? AND followed = ?", other, customer)) {
    host.shares.Try(limits::messagesFromFriend, customer + " " + other, host.Now());
    return true;
  }
  const bool isNewcomer = !host.trades.IsOpenTo(customer);
  host.shares.Try(limits::messagesFromOthers, (isNewcomer ? "newcomers to " : "") + other, host.Now());
  const size_t most = isNewcomer ? limits::mostFromNewcomers : limits::mostFromOthers;
  return host.database.Read(DataPath("friend_challenges/" + other)).size() <= most;
}

// Players wear what they own, and write to others under their own names. Nobody is challenged or taunted
// where one of the two has blocked the other.
bool Receive(Operator& host, const std::string& customer, const DataPath& record, const Json& before,
             const Json& value) {
  if (record[0] == "reported_usernames") return IsOwnReport(host, customer, record, before, value);
  if (record.Size() < 3 || value.is_null()) return true;
  if (record[0] == "cust_profiles") host.shares.Try(limits::profileChanges, customer, host.Now());
  if (record[0] == "cust_profiles" && record[2] == "avatar")
    return value.is_string() && host.ownership.HasCosmetic(customer, value.get<std::string>(), "avatar");
  if (record[0] == "cust_profiles") return AcceptsReferralDays(host, customer, record[2], value);
  if (record[0] == "deckV2") host.deeds.Saw(customer, "deck");
  const auto mayTrade = [&] {
    return host.trades.IsOpenTo(customer) && host.trades.BanEnd(customer) <= host.Now();
  };
  if (record[0] == "basecamp" && !host.board.Take(customer, !mayTrade(), record, value, host.Now()))
    return false;
  if ((record[0] != "friend_challenges" && record[0] != "basecamp") || record[1] == customer) return true;
  const std::string name = host.customers.ShownNameOf(customer);
  return ValueOr(value, "nickname", name) == name &&
         (record[0] == "basecamp" ||
          (!IsBlockBetween(host.store, customer, record[1]) && MayRing(host, customer, record[1])));
}

}  // namespace

void AddDatabase(Operator& host) {
  Router& router = host.router;
  RealtimeDatabase& database = host.database;
  host.store.Define(R"(
    CREATE TABLE IF NOT EXISTS report (name TEXT, customer TEXT, PRIMARY KEY (name, customer)) WITHOUT ROWID)");
  database.receive = [&host](const std::string& customer, const DataPath& record, const Json& before,
                             const Json& after) { return Receive(host, customer, record, before, after); };

  router.Get("database/{path...}", Read, Caller::Anyone);
  router.Put("database/{path...}", Set, Caller::Anyone);
  router.Patch(
      "database/{path...}",
      [&](Call& call) {
        database.Update(VisitorOf(call), PathOf(call), ValueOf(call), call.now);
        return Json(true);
      },
      Caller::Anyone);
  router.Delete(
      "database/{path...}",
      [&](Call& call) {
        database.Write(VisitorOf(call), PathOf(call), nullptr, call.now);
        return Json(true);
      },
      Caller::Anyone);

  // Whoever knows a connection's name may end it, which carries out what was left for that moment.
  router.Delete(
      "connections/{connection}",
      [&](Call& call) {
        call.host.rooms.Lose(call.Part("connection"), call.now);
        database.End(call.Part("connection"), call.now);
        return Json(true);
      },
      Caller::Anyone);
  router.Put(
      "connections/{connection}/listeners/{listener}",
      [&](Call& call) {
        database.Listen(VisitorOf(call), call.Part("connection"), call.Part("listener"),
                        DataPath(call.Text("path")));
        return Json(true);
      },
      Caller::Anyone);
  router.Delete(
      "connections/{connection}/listeners/{listener}",
      [&](Call& call) {
        database.connections.StopListening(call.Part("connection"), call.uid, call.Part("listener"));
        return Json(true);
      },
      Caller::Anyone);
  router.Put(
      "connections/{connection}/onDisconnect/{path...}",
      [&](Call& call) {
        database.WriteOnDisconnect(VisitorOf(call), call.Part("connection"), PathOf(call), ValueOf(call),
                                   call.now);
        return Json(true);
      },
      Caller::Account);
  router.Delete(
      "connections/{connection}/onDisconnect/{path...}",
      [&](Call& call) {
        database.CancelOnDisconnect(VisitorOf(call), call.Part("connection"), PathOf(call));
        return Json(true);
      },
      Caller::Account);
}
