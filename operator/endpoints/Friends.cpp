#include "engine/data/Records.h"
#include "operator/Blocks.h"
#include "operator/Limits.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr int suggestionCount = 20;

// All whom the player follows, and the newest of the others who follow the player: those may be an army.
constexpr const char* acquaintances = R"(
  SELECT other, follows, followed, (SELECT seen FROM customer WHERE id = other) FROM (
    SELECT followed AS other, 1 AS followed,
      EXISTS (SELECT 1 FROM follow WHERE follower = mine.followed AND followed = ?1) AS follows
    FROM follow mine WHERE follower = ?1
    UNION ALL SELECT * FROM (
      SELECT follower, 0, 1 FROM follow theirs WHERE followed = ?1
        AND NOT EXISTS (SELECT 1 FROM follow WHERE follower = ?1 AND followed = theirs.follower)
      ORDER BY since DESC LIMIT ?2))
  ORDER BY other)";

Json ProfileOf(Call& call, const std::string& customer) {
  return call.host.database.Read(DataPath("cust_profiles/" + customer));
}

bool Follows(Call& call, const std::string& follower, const std::string& followed) {
  return call.host.store.Has("SELECT 1 FROM follow WHERE follower = ? AND followed = ?", follower, followed);
}

// They may have their friends on the screen: lists are loaded again when this count moves.
void TellOfChange(Operator& host, const std::vector<std::string>& players) {
  for (const std::string& customer : players) host.database.Count(DataPath("following/" + customer));
}

// All of them are told when the player changes, while everybody waits.
void CountFriends(Call& call) {
  if (call.host.store.Value<int>("SELECT count(*) FROM follow WHERE follower = ?", call.customerId) >
      limits::mostFriends)
    throw Refusal(429, "Too many friends",
                  call.Localised("LK_You have very many friends and requests. Please remove some first."));
}

// A whole class may ask one player at once. Newcomers, who may be an army, leave the others their room. Who
// asks again takes the place of their own last request, and yet the other one hears of it each time.
void CountRequest(Call& call, const std::string& other, bool isAnswer) {
  Shares& shares = call.host.shares;
  shares.Try(limits::friendRequestsOfOne, call.customerId + " to " + other, call.now);
  if (isAnswer || call.host.alerts.Find(other, call.customerId)) return;
  const std::string whose = (call.host.trades.IsOpenTo(call.customerId) ? "" : "newcomers to ") + other;
  if (shares.IsUsedUp(limits::friendRequests, whose, call.now))
    throw Refusal(429, "Too many friend requests",
                  call.Localised("LK_This player has many requests already. Please try again later."));
  shares.Take(limits::friendRequests, whose, call.now);
}

// Robots follow back at once.
Response Follow(Call& call, const std::string& other) {
  call.host.customers.Require(other);
  if (other == call.customerId) throw BadRequest("Nobody can follow themselves");
  RefuseBlocked(call, other);
  const auto follow = [&](const std::string& follower, const std::string& followed) {
    return call.host.store.Run("INSERT OR IGNORE INTO follow VALUES (?, ?, ?)", follower, followed, call.now);
  };
  if (!follow(call.customerId, other)) return Json::object();
  CountFriends(call);
  call.host.alerts.Settle(call.customerId, other, "", call.now);
  if (call.host.robots.Find(other)) {
    if (follow(other, call.customerId))
      call.host.alerts.Send(call.customerId, {.type = Alerts::FriendAccepted, .sender = other}, call.now);
  } else {
    const bool isAnswer = Follows(call, other, call.customerId);
    CountRequest(call, other, isAnswer);
    call.host.alerts.Send(
        other, {.type = isAnswer ? Alerts::FriendAccepted : Alerts::FriendRequest, .sender = call.customerId},
        call.now);
  }
  TellOfChange(call.host, {call.customerId, other});
  call.host.achievements.Look(call.customerId, call.locale, call.now);
  return Json::object();
}

Response FollowByName(Call& call) {
  const auto id =
      call.host.store.Value<std::string>("SELECT id FROM customer WHERE nickname = ?", call.Text("nickname"));
  if (!id) throw Refusal(404, "No such customer");
  return Follow(call, *id);
}

void Unfollow(Operator& host, const std::string& follower, const std::string& followed, int64_t now) {
  if (!host.store.Run("DELETE FROM follow WHERE follower = ? AND followed = ?", follower, followed)) return;
  host.alerts.Settle(followed, follower, "", now);
  TellOfChange(host, {follower, followed});
}

// `direction`: a request that the other one sent.
Response Friends(Call& call) {
  Json friends = Json::array();
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        const std::string other = row.getColumn(0);
        const bool follows = row.getColumn(1).getInt() != 0, followed = row.getColumn(2).getInt() != 0;
        const Json profile = ProfileOf(call, other);
        friends.push_back(
            {{"follower", other},
             {"nickname", call.host.customers.NicknameOf(other)},
             {"mutual", follows && followed},
             {"direction", follows},
             {"blocked", false},
             {"rank", ValueOr(profile, "rank", "")},
             {"xp", ValueOr(profile, "xp", 0)},
             {"noOfTrades", 0},
             {"lastLogin", row.getColumn(3).getInt64()},
             {"ratingElo", {{"100", call.host.standings.RatingOf(other, Channel::League).elo}}}});
      },
      acquaintances, call.customerId, limits::mostFriends);
  return friends;
}

Response Suggest(Call& call) {
  const auto text = call.parts.find("text");
  Json found = Json::array();
  if (text == call.parts.end()) return found;
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        const std::string other = row.getColumn(0);
        const Json profile = ProfileOf(call, other);
        found.push_back({{"nickname", row.getColumn(1).getString()},
                         {"custId", row.getColumn(0).getInt64()},
                         {"xp", ValueOr(profile, "xp", 0)},
                         {"rank", ValueOr(profile, "rank", "")}});
      },
      R"(SELECT id, nickname FROM customer WHERE nickname BETWEEN ?1 AND ?2 AND id <> ?3 AND id NOT IN
           (SELECT customer FROM block WHERE blocked = ?3) ORDER BY nickname LIMIT ?4)",
      text->second, text->second + "\xff", call.customerId, suggestionCount);
  return found;
}

Response Blocked(Call& call) {
  Json blocked = Json::array();
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        blocked.push_back({{"blocked", row.getColumn(0).getInt64()},
                           {"nickname", call.host.customers.NicknameOf(row.getColumn(0))}});
      },
      "SELECT blocked FROM block WHERE customer = ? ORDER BY since LIMIT ?", call.customerId,
      limits::mostFriends);
  return blocked;
}

Response Block(Call& call) {
  const std::string& other = call.Part("customer");
  call.host.customers.Require(other);
  call.host.store.Run("INSERT OR IGNORE INTO block VALUES (?, ?, ?)", call.customerId, other, call.now);
  Unfollow(call.host, call.customerId, other, call.now);
  Unfollow(call.host, other, call.customerId, call.now);
  call.host.trades.EndBetween(call.customerId, other, call.now);
  call.host.rooms.Avoid(call.customerId, other, true);
  return Json::object();
}

Response FriendsWithCard(Call& call) {
  Json friends = Json::array();
  call.host.store.Each([&](SQLite::Statement& row) { friends.push_back(row.getColumn(0).getInt64()); },
                       R"(SELECT f.followed FROM follow f
                          JOIN follow b ON b.follower = f.followed AND b.followed = f.follower
                          JOIN ownedCard o ON o.customer = f.followed AND o.card = ?2 AND o.count > 0
                          WHERE f.follower = ?1
                          ORDER BY (SELECT seen FROM customer WHERE id = f.followed) DESC)",
                       call.customerId, call.Number("card"));
  return friends;
}

}  // namespace

void RefuseBlocked(Call& call, const std::string& other) {
  if (IsBlockBetween(call.host.store, call.customerId, other))
    throw Refusal(404, "No such customer", call.Localised("LK_This player can't be reached."));
}

std::vector<std::string> TellFriends(Operator& host, const std::string& customer) {
  std::vector<std::string> friends;
  host.store.Each([&](SQLite::Statement& row) { friends.push_back(row.getColumn(0)); }, acquaintances,
                  customer, limits::mostFriends);
  TellOfChange(host, friends);
  return friends;
}

void AddFriends(Operator& host) {
  host.store.Define(R"(
    CREATE TABLE IF NOT EXISTS block (
      customer INTEGER, blocked INTEGER, since INTEGER NOT NULL, PRIMARY KEY (customer, blocked)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS blockByBlocked ON block (blocked))");
  host.customers.farewells.push_back([&host](const std::string& customer, int64_t now) {
    for (const std::string& other : TellFriends(host, customer)) {
      host.store.Run("DELETE FROM follow WHERE follower = ? AND followed = ?", customer, other);
      host.store.Run("DELETE FROM follow WHERE follower = ? AND followed = ?", other, customer);
    }
    host.alerts.SettleAllFrom(customer, now);
    host.store.Run("DELETE FROM block WHERE blocked = ?", customer);
  });
  Router& router = host.router;
  router.Get("friends/followers/me", Friends);
  router.Post("friends/following", FollowByName);
  router.Post("friends/following/{customer}", [](Call& call) { return Follow(call, call.Part("customer")); });
  router.Delete("friends/following/{customer}", [](Call& call) -> Response {
    Unfollow(call.host, call.customerId, call.Part("customer"), call.now);
    return Json::object();
  });
  // Ends a friendship too.
  router.Delete("friends/follower/{customer}", [](Call& call) -> Response {
    Unfollow(call.host, call.Part("customer"), call.customerId, call.now);
    Unfollow(call.host, call.customerId, call.Part("customer"), call.now);
    return Json::object();
  });
  router.Get("friends/suggestions", Suggest);
  router.Get("friends/suggestions/{text}", Suggest);
  router.Get("friends/blocked/me", Blocked);
  router.Post("friends/blocked/{customer}", Block);
  router.Delete("friends/blocked/{customer}", [](Call& call) -> Response {
    const std::string& other = call.Part("customer");
    call.host.store.Run("DELETE FROM block WHERE customer = ? AND blocked = ?", call.customerId, other);
    call.host.rooms.Avoid(call.customerId, other, IsBlockBetween(call.host.store, call.customerId, other));
    return Json::object();
  });
  router.Get("friends/cardModelSearch/{card}", FriendsWithCard);
}
