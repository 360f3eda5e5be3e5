#include <algorithm>

#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

Channel ChannelOf(const Call& call) {
  const int64_t number = call.Number("channel");
  if (number != static_cast<int>(Channel::League) && number != static_cast<int>(Channel::Event))
    throw BadRequest("No season on this channel");
  return static_cast<Channel>(number);
}

constexpr size_t boardLength = 100;

std::vector<std::string> FriendsAndSelf(Call& call) {
  std::vector<std::string> found = {call.customerId};
  call.host.store.Each([&](SQLite::Statement& row) { found.push_back(row.getColumn(0)); },
                       R"(SELECT f.followed FROM follow f
                          JOIN follow b ON b.follower = f.followed AND b.followed = f.follower
                          WHERE f.follower = ?)",
                       call.customerId);
  return found;
}

std::vector<std::string> Best(Call& call, bool byRating) {
  std::vector<std::string> found;
  const auto add = [&](SQLite::Statement& row) { found.push_back(row.getColumn(0)); };
  if (!byRating) {
    call.host.store.Each(add, "SELECT id FROM customer WHERE NOT hasLeft ORDER BY xp DESC LIMIT ?",
                         boardLength);
    return found;
  }
  call.host.store.Each(add, "SELECT customer FROM rating WHERE channel = 0 ORDER BY elo DESC LIMIT ?",
                       boardLength);
  for (const Robots::Robot& robot : call.host.robots.All()) found.push_back(std::to_string(robot.id));
  return found;
}

// By experience or by rating: everybody, or the player's friends.
Response Board(Call& call, bool byRating) {
  const char* measure = byRating ? "rating" : "xp";
  std::vector<Json> rows;
  for (const std::string& customer :
       call.Query("friendsOnly") == "true" ? FriendsAndSelf(call) : Best(call, byRating)) {
    Json row = {{"nickname", call.host.customers.NicknameOf(customer)},
                {"customerId", std::stoll(customer)},
                {"xp", call.host.customers.XpOf(customer)},
                {"rating", call.host.standings.RatingOf(customer, Channel::League).elo},
                {"metric", measure}};
    row["score"] = row[measure];
    rows.push_back(std::move(row));
  }
  std::ranges::stable_sort(rows, std::greater<>(),
                           [](const Json& row) { return row["score"].get<int64_t>(); });
  if (rows.size() > boardLength) rows.resize(boardLength);
  for (size_t i = 0; i < rows.size(); ++i) {
    const bool isEqual = i > 0 && rows[i]["score"] == rows[i - 1]["score"];
    rows[i]["rank"] = isEqual ? rows[i - 1]["rank"] : Json(i + 1);
  }
  return Json(rows);
}

// The standings at the end of one season of the league or the events.
Response Round(Call& call) {
  const std::string& board = call.Part("board");
  if (board != "league" && board != "event") throw Refusal(404, "This board has no rounds");
  const Channel channel = board == "league" ? Channel::League : Channel::Event;
  const auto moment = call.host.seasons.MomentIn(channel, call.Number("round"), call.now);
  if (!moment) throw Refusal(404, "This round hasn't been played yet");
  return call.host.standings.Positions(call.customerId, channel, call.Query("friendsOnly") == "true",
                                       *moment);
}

// How the league's season before this one has ended; nobody stands in the first one.
Response SeasonBefore(Call& call) {
  const int64_t season = call.host.seasons.At(Channel::League, call.now).number - 1;
  const auto end = call.host.seasons.MomentIn(Channel::League, season, call.now);
  if (!end) return Json{{"endDate", 0}, {"leaderboard", Json::array()}};
  return Json{{"endDate", (*end + 1) / 1000},
              {"leaderboard", call.host.standings.Positions(call.customerId, Channel::League,
                                                            call.Query("friendsOnly") == "true", *end)}};
}

}  // namespace

void AddLeaderboards(Operator& host) {
  Router& router = host.router;
  Standings& standings = host.standings;
  router.Get("leaderboard/status", [&](Call& call) -> Response {
    if (!call.Query("friendsOnly").empty()) return SeasonBefore(call);
    return Json::array({standings.LeagueStatus(call.customerId, call.locale, call.now)});
  });
  router.Get("leaderboard/event/status", [&](Call& call) -> Response {
    return Json::array({standings.EventStatus(call.customerId, call.locale, call.now)});
  });
  router.Get("leaderboard/tiers/{channel}",
             [&](Call& call) -> Response { return standings.Tiers(ChannelOf(call), call.locale); });
  router.Get("leaderboard/current/{channel}", [&](Call& call) -> Response {
    return standings.Positions(call.customerId, ChannelOf(call), call.Query("friendsOnly") == "true",
                               call.now);
  });
  router.Get("leaderboard/rating/{channel}", [](Call& call) { return Board(call, true); });
  router.Get("leaderboard/{board}", [](Call& call) { return Board(call, false); });
  router.Get("leaderboard/{board}/round/{round}", Round);
  router.Put("leaderboard/claim/{channel}", [&](Call& call) -> Response {
    return standings.Claim(call.customerId, ChannelOf(call), call.now);
  });
}
