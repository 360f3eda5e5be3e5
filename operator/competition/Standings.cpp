#include "operator/competition/Standings.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Packs.h"
#include "operator/Store.h"
#include "operator/Texts.h"

namespace {

constexpr size_t placesShown = 100;

int NumberOf(Channel channel) { return static_cast<int>(channel); }

// Between 0 and 1; the same for the same season and robot.
double Luck(int64_t season, int64_t robot) {
  uint64_t value = static_cast<uint64_t>(season) * 0x9E3779B97F4A7C15u + static_cast<uint64_t>(robot);
  value = (value ^ (value >> 30)) * 0xBF58476D1CE4E5B9u;
  return static_cast<double>((value ^ (value >> 27)) >> 11) * 0x1p-53;
}

}  // namespace

Standings::Standings(Store& store, const Seasons& seasons, const Robots& robots, Packs& packs,
                     const Texts& texts, bool isShared)
    : isShared(isShared), store(store), seasons(seasons), robots(robots), packs(packs), texts(texts) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS rating (
      customer INTEGER, channel INTEGER, elo INTEGER NOT NULL, total INTEGER NOT NULL, won INTEGER NOT NULL,
      streak INTEGER NOT NULL, PRIMARY KEY (customer, channel)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS standing (
      customer INTEGER, channel INTEGER, season INTEGER, score INTEGER NOT NULL, battles INTEGER NOT NULL,
      won INTEGER NOT NULL, claimed INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (customer, channel, season))
      WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS standingByScore ON standing (channel, season, score);
    CREATE INDEX IF NOT EXISTS ratingByElo ON rating (channel, elo))");
  store.DefineColumn("standing", "beatPlayers", "INTEGER NOT NULL DEFAULT 0");
  store.Define(R"(
    CREATE INDEX IF NOT EXISTS standingByRobots ON standing (channel, season, score) WHERE NOT beatPlayers)");
  store.DefineColumn("rating", "givenUp", "INTEGER NOT NULL DEFAULT 0");
}

Standings::Rating Standings::RatingOf(const std::string& customer, Channel channel) {
  Rating rating;
  if (const Robots::Robot* robot = robots.Find(customer))
    rating = {.elo = robot->Elo(), .total = robot->Played(), .won = robot->Won()};
  store.Each(
      [&](SQLite::Statement& row) {
        rating = {row.getColumn(0).getInt64(), row.getColumn(1), row.getColumn(2), row.getColumn(3),
                  row.getColumn(4)};
      },
      "SELECT elo, total, won, streak, givenUp FROM rating WHERE customer = ? AND channel = ?", customer,
      NumberOf(channel));
  return rating;
}

Standings::Standing Standings::StandingOf(const std::string& customer, Channel channel, int64_t now) {
  Standing standing;
  const int64_t season = seasons.At(channel, now).number;
  store.Each(
      [&](SQLite::Statement& row) {
        standing.score = row.getColumn(1).getInt64();
        if (row.getColumn(0).getInt64() == season) {
          standing.battles = row.getColumn(2);
          standing.won = row.getColumn(3);
        } else {
          standing.score = channel == Channel::League ? standing.score / 2 : 0;  // a head start
        }
      },
      // Seasons to come are those of a calendar that was shorter for a while.
      "SELECT season, score, battles, won FROM standing WHERE customer = ? AND channel = ? AND season <= ? "
      "ORDER BY season DESC LIMIT 1",
      customer, NumberOf(channel), season);
  return standing;
}

const Seasons::Tier* Standings::BestTier(const std::string& customer, Channel channel) {
  if (const Robots::Robot* robot = robots.Find(customer))
    return seasons.Reached(channel, static_cast<int64_t>(BestScoreOf(*robot, channel)));
  const auto best = store.Value<int64_t>("SELECT max(score) FROM standing WHERE customer = ? AND channel = ?",
                                         customer, NumberOf(channel));
  return best ? seasons.Reached(channel, *best) : nullptr;
}

int64_t Standings::ScoreFor(Channel channel, bool won, int64_t score, Worth worth) const {
  if (channel == Channel::Casual) return score;
  const Json rules = seasons.Rules(channel, 0, "");
  int64_t change = won ? ValueOr(rules, "score_win_max", 0) : -ValueOr(rules, "score_lose_max", 0);
  if (worth == Worth::Nothing) change = std::min<int64_t>(change, 0);
  if (worth == Worth::OfRobot && isShared) {
    const int64_t top = seasons.Tiers(channel).back().score;
    change = score >= top ? 0 : std::min(change, top - 1 - score);
  }
  return std::max<int64_t>(0, score + change);
}

void Standings::Count(const std::string& customer, Channel channel, bool won, int64_t newElo, int64_t now,
                      Worth worth, bool isGivenUp) {
  const Rating old = RatingOf(customer, channel);
  store.Run("INSERT OR REPLACE INTO rating VALUES (?, ?, ?, ?, ?, ?, ?)", customer, NumberOf(channel), newElo,
            old.total + 1, old.won + won, won ? old.streak + 1 : 0, old.givenUp + isGivenUp);
  const Season season = seasons.At(channel, now);
  if (channel == Channel::Casual || !season.IsRunning(now)) return;
  const Standing standing = StandingOf(customer, channel, now);
  // A match may end after its season, whose reward has then been claimed already.
  store.Run(R"(INSERT INTO standing VALUES (?, ?, ?, ?, ?, ?, 0, ?) ON CONFLICT DO UPDATE SET
                 score = excluded.score, battles = excluded.battles, won = excluded.won,
                 beatPlayers = max(beatPlayers, excluded.beatPlayers))",
            customer, NumberOf(channel), season.number, ScoreFor(channel, won, standing.score, worth),
            standing.battles + 1, standing.won + won, won && worth == Worth::All);
}

// --- What the game shows ---

Json Standings::TierRecord(const Seasons::Tier& tier, const std::string& locale) const {
  const Packs::Promise reward = packs.PromiseOf(tier.pack);
  return {{"tierName", texts.Find(tier.name, locale)},
          {"tier", tier.number},
          {"threshold", tier.score},
          {"thresholdScore", tier.score},
          {"rankThreshold", std::to_string(tier.score)},
          {"upperThreshold", tier.last > 0 ? std::to_string(tier.last) : ""},
          {"cardAmount", reward.cards},
          {"coinAmount", reward.LeastOf(Customers::coins)},
          {"gemAmount", reward.LeastOf(Customers::gems)},
          {"reward", {{{"rarity", 0}, {"pack_model", tier.pack}, {"reward_type", "pack"}}}},
          {"assets", tier.assets},
          {"rewardDscr", texts.Find("LK_" + packs.NameOf(tier.pack), locale)},
          {"rewardHeading",
           tier.number == 1 && isShared ? texts.Find("LK_For victories over players", locale) : ""}};
}

Json Standings::Tiers(Channel channel, const std::string& locale) const {
  Json tiers = Json::array();
  for (const Seasons::Tier& tier : seasons.Tiers(channel))
    tiers.insert(tiers.begin(), TierRecord(tier, locale));
  return tiers;
}

// Also for those who are far below the board's last place.
int64_t Standings::RankOf(int64_t score, Channel channel, int64_t season, int64_t now) {
  const int64_t moment = seasons.MomentIn(channel, season, now).value_or(now);
  const auto isAbove = [&](const Robots::Robot& robot) { return RobotScore(robot, channel, moment) > score; };
  const auto players =
      store.Value<int64_t>("SELECT count(*) FROM standing WHERE channel = ? AND season = ? AND score > ?",
                           NumberOf(channel), season, score);
  return 1 + players.value_or(0) + std::ranges::count_if(robots.All(), isAbove);
}

Json Standings::Common(Channel channel, int64_t season, const Standing& standing, const std::string& locale,
                       int64_t now) {
  return {{"channelId", std::to_string(NumberOf(channel))},
          {"title", seasons.Title(channel, season, locale)},
          {"currentRank", RankOf(standing.score, channel, season, now)},
          {"currentScore", standing.score},
          {"battleCount", standing.battles},
          {"battleWon", standing.won},
          {"attributes", seasons.Attributes(channel, season, locale)}};
}

Json Standings::LeagueStatus(const std::string& customer, const std::string& locale, int64_t now) {
  const Season season = seasons.At(Channel::League, now);
  const Standing standing = StandingOf(customer, Channel::League, now);
  Json status = Common(Channel::League, season.number, standing, locale, now);
  status["startDate"] = season.start / 1000;
  status["endDate"] = season.end / 1000;
  const auto& tiers = seasons.Tiers(Channel::League);
  const auto index = static_cast<size_t>(seasons.Reached(Channel::League, standing.score) - tiers.data());
  status["currentTier"] = TierRecord(tiers[index], locale);
  if (index > 0) status["previousTier"] = TierRecord(tiers[index - 1], locale);
  if (index + 1 < tiers.size()) status["nextTier"] = TierRecord(tiers[index + 1], locale);
  status["rules"] = seasons.Rules(Channel::League, season.number, locale);
  if (const auto finished = Unclaimed(customer, Channel::League, now)) {
    // The counts belong to the season whose end is celebrated first.
    status["battleCount"] = finished->standing.battles;
    status["battleWon"] = finished->standing.won;
    status["attributes"] = seasons.Attributes(Channel::League, finished->season, locale);
    status["unclaimedReward"] = TierRecord(*finished->tier, locale);
  }
  return status;
}

Json Standings::EventStatus(const std::string& customer, const std::string& locale, int64_t now) {
  constexpr Channel channel = Channel::Event;
  if (const auto finished = Unclaimed(customer, channel, now)) {
    Json status = Common(channel, finished->season, finished->standing, locale, now);
    status["unclaimedReward"] = TierRecord(*finished->tier, locale);
    return status;
  }
  const Season season = seasons.At(channel, now);
  if (!season.IsRunning(now))  // the start of the next one, in milliseconds
    return {{"channelId", "2"},
            {"startDate", season.next},
            {"title", seasons.Title(channel, season.number + 1, locale)}};
  Json status = Common(channel, season.number, StandingOf(customer, channel, now), locale, now);
  status["startDate"] = season.start / 1000;
  status["endDate"] = season.end / 1000;
  status["rules"] = seasons.Rules(channel, season.number, locale);
  return status;
}

// --- Boards ---

// In a season of luck.
double Standings::BestScoreOf(const Robots::Robot& robot, Channel channel) const {
  return static_cast<double>(seasons.Tiers(channel).back().score) * 1.3 * std::pow(robot.skill, 1.5);
}

// The best one stays ahead of whoever has beaten nobody but robots.
int64_t Standings::RobotScore(const Robots::Robot& robot, Channel channel, int64_t now) {
  const Season season = seasons.At(channel, now);
  const double final = BestScoreOf(robot, channel) * (0.6 + 0.4 * Luck(season.number, robot.id));
  const double progress = season.Progress(now);
  const auto score =
      static_cast<int64_t>(final * (channel == Channel::League ? 0.5 + 0.5 * progress : progress));
  if (!isShared || robot.skill < 1) return score;
  const auto followers = store.Value<int64_t>(
      "SELECT score FROM standing WHERE channel = ? AND season = ? AND NOT beatPlayers ORDER BY score DESC "
      "LIMIT 1",
      NumberOf(channel), season.number);
  return std::max(score, followers.value_or(0) + 1);
}

std::vector<Standings::Place> Standings::Places(const std::string& customer, Channel channel,
                                                bool friendsOnly, int64_t now) {
  std::vector<Place> places;
  const auto add = [&](SQLite::Statement& row) {
    places.push_back({row.getColumn(0).getInt64(), row.getColumn(1).getInt64(), row.getColumn(2)});
  };
  const int64_t season = seasons.At(channel, now).number;
  if (friendsOnly) {
    store.Each(add,
               R"(SELECT s.customer, s.score, ifnull(c.nickname, '') FROM standing s
                  JOIN customer c ON c.id = s.customer
                  WHERE s.channel = ?1 AND s.season = ?2 AND s.customer IN (SELECT ?3 UNION ALL
                    SELECT f.followed FROM follow f
                    JOIN follow b ON b.follower = f.followed AND b.followed = f.follower WHERE f.follower = ?3))",
               NumberOf(channel), season, customer);
  } else {
    store.Each(add,
               R"(SELECT s.customer, s.score, ifnull(c.nickname, '') FROM standing s
                  JOIN customer c ON c.id = s.customer WHERE s.channel = ? AND s.season = ?
                  ORDER BY s.score DESC LIMIT ?)",
               NumberOf(channel), season, placesShown);
    for (const Robots::Robot& robot : robots.All())
      places.push_back({robot.id, RobotScore(robot, channel, now), robot.nickname});
  }
  std::ranges::stable_sort(places, std::greater<>(), &Place::score);
  return places;
}

Json Standings::Positions(const std::string& customer, Channel channel, bool friendsOnly, int64_t now) {
  Json positions = Json::array();
  int64_t rank = 0;
  for (const Place& place : Places(customer, channel, friendsOnly, now)) {
    if (positions.size() == placesShown) break;
    const Seasons::Tier* tier = seasons.Reached(channel, place.score);
    const bool isEqual = !positions.empty() && positions.back()["score"] == place.score;
    if (!isEqual) rank = static_cast<int64_t>(positions.size()) + 1;
    positions.push_back({{"rank", rank},
                         {"nickname", place.nickname},
                         {"customerId", place.customer},
                         {"score", place.score},
                         {"tier", tier ? tier->number : 0}});
  }
  return positions;
}

// --- Rewards ---

// What was claimed in a season to come, while the clock was ahead, is open again.
std::optional<Standings::Finished> Standings::Unclaimed(const std::string& customer, Channel channel,
                                                        int64_t now) {
  const Season season = seasons.At(channel, now);
  std::optional<Finished> finished;
  store.Each(
      [&](SQLite::Statement& row) {
        finished = {row.getColumn(0).getInt64(),
                    {row.getColumn(1).getInt64(), row.getColumn(2), row.getColumn(3)},
                    seasons.Reached(channel, row.getColumn(1).getInt64())};
      },
      "SELECT season, score, battles, won FROM standing WHERE customer = ? AND channel = ? AND season < ? "
      "AND (claimed = 0 OR claimed > ?) AND score >= ? ORDER BY season DESC LIMIT 1",
      customer, NumberOf(channel), season.number + !season.IsRunning(now), season.number,
      seasons.Tiers(channel).front().score);
  return finished;
}

Json Standings::Claim(const std::string& customer, Channel channel, int64_t now) {
  const auto finished = Unclaimed(customer, channel, now);
  if (!finished) return Json::array();
  store.Run("UPDATE standing SET claimed = ? WHERE customer = ? AND channel = ? AND season = ?",
            seasons.At(channel, now).number, customer, NumberOf(channel), finished->season);
  const bool isEvent = channel == Channel::Event;
  Json reward = packs.Reward(customer, finished->tier->pack, isEvent ? "event" : "league", now);
  // An event also gives the packs of the steps before. They follow: the game opens the first one.
  for (const Seasons::Tier& tier : seasons.Tiers(channel) | std::views::reverse)
    if (isEvent && tier.score < finished->tier->score)
      reward["pack"][std::to_string(tier.pack)].push_back(packs.Grant(customer, tier.pack, now));
  return {{{"channelId", std::to_string(NumberOf(channel))}, {"rewardIssued", {{"reward", reward}}}}};
}
