#include "operator/competition/MatchBook.h"

#include <cmath>

#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Message.h"
#include "operator/Store.h"

namespace {

constexpr int64_t day = 24 * 3600 * 1000;
constexpr size_t longestId = 100;
constexpr const char* coins = "0";
constexpr const char* seasonPoints = "4010";

int64_t DailyLimit(const std::string& kind) { return kind == coins ? 600 : kind == "xp" ? 500 : 200; }

// The rating after a match.
int64_t NewElo(int64_t elo, int64_t opponent, bool won) {
  constexpr double steepness = 32;
  const double expected = 1 / (1 + std::pow(10, static_cast<double>(opponent - elo) / 400));
  return std::max<int64_t>(100, elo + std::llround(steepness * ((won ? 1 : 0) - expected)));
}

Json ChangeRecord(int64_t before, int64_t after) {
  return {{"old", before}, {"new", after}, {"diff", after - before}};
}

Json OutlookRecord(int64_t present, int64_t ifWon, int64_t ifLost) {
  return {{"current", present}, {"diff", {{"win", ifWon - present}, {"lose", ifLost - present}}}};
}

}  // namespace

MatchBook::MatchBook(Store& store, Customers& customers, Standings& standings)
    : store(store), customers(customers), standings(standings) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS battle (
      id TEXT PRIMARY KEY, host TEXT NOT NULL, guest TEXT NOT NULL, status TEXT NOT NULL DEFAULT 'STARTED',
      hostWon INTEGER NOT NULL DEFAULT 0, reason TEXT);
    CREATE TABLE IF NOT EXISTS battleSide (
      battle TEXT, customer TEXT, deck TEXT NOT NULL, started INTEGER NOT NULL, answer TEXT,
      PRIMARY KEY (battle, customer)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS earned (
      customer TEXT, kind TEXT, day INTEGER, amount INTEGER NOT NULL, PRIMARY KEY (customer, kind, day))
      WITHOUT ROWID)");
  store.DefineColumn("battle", "channel", "INTEGER NOT NULL DEFAULT 1");
  store.DefineColumn("battle", "friendly", "INTEGER NOT NULL DEFAULT 0");
}

std::optional<MatchBook::Match> MatchBook::Look(const std::string& id) {
  std::optional<Match> match;
  store.Each(
      [&](SQLite::Statement& row) {
        match = {id,
                 row.getColumn(0),
                 row.getColumn(1),
                 row.getColumn(2),
                 row.getColumn(3).getInt() != 0,
                 static_cast<Channel>(row.getColumn(4).getInt()),
                 row.getColumn(5).getInt() != 0};
      },
      "SELECT host, guest, status, hostWon, channel, friendly FROM battle WHERE id = ?", id);
  return match;
}

MatchBook::Match MatchBook::Find(const std::string& customer, const std::string& id) {
  const auto match = Look(id);
  if (!match || (match->host != customer && match->guest != customer))
    throw Refusal(404, "No such battle", {}, 404);
  return *match;
}

void MatchBook::Void(const Match& match, const std::string& reason) {
  store.Run("UPDATE battle SET status = 'VOID', reason = ? WHERE id = ?", reason, match.id);
}

Json MatchBook::Start(const std::string& customer, const std::string& id, const Json& report, int64_t now) {
  if (id.size() > longestId) throw BadRequest("This can't be a match");
  if (!Look(id)) {
    const bool isHost = ValueOr(report, "pavix", "") != "guest";
    const std::string opponent = ValueOr(report, "ratingEloOpponentId", "0");
    const int channel = ValueOr(report, "channel", 1);
    if (opponent == customer || channel < 0 || channel > 2) throw BadRequest("This can't be a match");
    store.Run("INSERT INTO battle (id, host, guest, channel, friendly) VALUES (?, ?, ?, ?, ?)", id,
              isHost ? customer : opponent, isHost ? opponent : customer, channel,
              ValueOr(report, "friend", false));
  }
  const Match match = Find(customer, id);
  if (match.status != "STARTED") throw Refusal(isOver, "The battle is over");
  const Json* deck = FindMember(report, "deck");
  store.Run("INSERT OR IGNORE INTO battleSide VALUES (?, ?, ?, ?, NULL)", id, customer,
            deck ? JsonText(*deck) : "[]", now);
  Json answer = Prospects(customer, match.OpponentOf(customer), match.channel, now);
  answer["game_id"] = id;
  return answer;
}

Json MatchBook::Prospects(const std::string& customer, const std::string& opponent, Channel channel,
                          int64_t now) {
  const int64_t own = standings.RatingOf(customer, channel).elo,
                other = standings.RatingOf(opponent, channel).elo,
                ownScore = standings.StandingOf(customer, channel, now).score,
                otherScore = standings.StandingOf(opponent, channel, now).score;
  const auto change = [&](bool won) -> Json {
    return {{"customerRating", own},
            {"opponentRating", other},
            {"customerNewRating", NewElo(own, other, won)},
            {"opponentNewRating", NewElo(other, own, !won)},
            {"leaderboardScoreOrig", ownScore},
            {"leaderboardScoreNew", standings.ScoreFor(channel, won, ownScore)}};
  };
  const auto score = [&](int64_t present) {
    return OutlookRecord(present, standings.ScoreFor(channel, true, present),
                         standings.ScoreFor(channel, false, present));
  };
  return {{"currentRank", customers.RankOf(customer)},
          {"opponentRank", customers.RankOf(opponent)},
          {"ratingChanges", {{"win", change(true)}, {"lose", change(false)}}},
          {"score", score(ownScore)},
          {"scoreOpponent", score(otherScore)},
          {"ratingElo", OutlookRecord(own, NewElo(own, other, true), NewElo(own, other, false))},
          {"ratingEloOpponent", OutlookRecord(other, NewElo(other, own, true), NewElo(other, own, false))}};
}

Json MatchBook::End(const std::string& customer, const std::string& id, const Json& report, int64_t now) {
  const Match match = Find(customer, id);
  if (!store.Has("SELECT 1 FROM battleSide WHERE battle = ? AND customer = ?", id, customer))
    throw Refusal(404, "The battle wasn't started", {}, 404);
  if (const auto answer = store.Value<std::string>(
          "SELECT answer FROM battleSide WHERE battle = ? AND customer = ?", id, customer))
    return ParseJson(*answer);
  const bool counts = match.status != "VOID";
  const Json answer = Settle(match, customer, counts && Decide(match, customer, report), now);
  store.Run("UPDATE battleSide SET answer = ? WHERE battle = ? AND customer = ?", JsonText(answer), id,
            customer);
  return answer;
}

// Whoever gives up has lost, whatever else is said; otherwise the first report counts.
bool MatchBook::Decide(const Match& match, const std::string& customer, const Json& report) {
  const bool claimsWin = ValueOr(report, "won", false) && !ValueOr(report, "conceded", false);
  if (match.status == "COMPLETED") {
    const bool won = match.WonBy(customer);
    if (won != claimsWin) throw Refusal(won ? youWon : youLost, won ? "You have won" : "You have lost");
    return won;
  }
  store.Run("UPDATE battle SET status = 'COMPLETED', hostWon = ? WHERE id = ?",
            claimsWin == (match.host == customer), match.id);
  return claimsWin;
}

Json MatchBook::Settle(const Match& match, const std::string& customer, bool won, int64_t now) {
  const std::string& opponent = match.OpponentOf(customer);
  const int64_t elo = standings.RatingOf(customer, match.channel).elo,
                other = standings.RatingOf(opponent, match.channel).elo,
                score = standings.StandingOf(customer, match.channel, now).score,
                otherScore = standings.StandingOf(opponent, match.channel, now).score;
  const bool counts = !match.isFriendly && match.status != "VOID";
  const bool isLeague = match.channel == Channel::League;
  const Pay pay = !counts ? Pay{0, 0, 0}
                  : won   ? Pay{25, 40, isLeague ? 20 : 10}
                          : Pay{10, 15, isLeague ? 5 : 2};
  const int64_t newElo = counts ? NewElo(elo, other, won) : elo;
  if (counts) standings.Count(customer, match.channel, won, newElo, now);

  Json answer = {{"rewards", {{"cm", Json::object()}, {"pm", Json::object()}, {"currency", Json::object()}}},
                 {"limit", {{"currency", Json::object()}}}};
  for (const auto& [currency, amount] : {std::pair(coins, pay.coins), {seasonPoints, pay.seasonPoints}}) {
    const int64_t earned = Earn(customer, currency, amount, now, answer);
    answer["rewards"]["currency"][currency] = earned;
    customers.Pay(customer, currency, earned);
  }
  const int64_t xp = Earn(customer, "xp", pay.xp, now, answer);
  answer["xp"] = xp;
  answer["xp_total"] = customers.GainXp(customer, xp, now);
  answer["streak"] = standings.RatingOf(customer, match.channel).streak;
  answer["ratingElo"] = ChangeRecord(elo, newElo);
  answer["ratingEloOpponent"] = ChangeRecord(other, counts ? NewElo(other, elo, !won) : other);
  if (counts && match.channel != Channel::Casual) {
    answer["score"] = ChangeRecord(score, standings.StandingOf(customer, match.channel, now).score);
    answer["scoreOpponent"] = ChangeRecord(otherScore, standings.ScoreFor(match.channel, !won, otherScore));
  }
  return answer;
}

int64_t MatchBook::Earn(const std::string& customer, const std::string& kind, int64_t amount, int64_t now,
                        Json& answer) {
  const int64_t today = now / day, most = DailyLimit(kind);
  const int64_t before =
      store
          .Value<int64_t>("SELECT amount FROM earned WHERE customer = ? AND kind = ? AND day = ?", customer,
                          kind, today)
          .value_or(0);
  const int64_t earned = std::min(amount, most - before);
  store.Run("INSERT OR REPLACE INTO earned VALUES (?, ?, ?, ?)", customer, kind, today, before + earned);
  const Json limit = {{"max", most}, {"current", before + earned}};
  (kind == "xp" ? answer["limit"]["xp"] : answer["limit"]["currency"][kind]) = limit;
  if (earned < amount) {
    Json& cap = answer["cap"];
    cap["periodEndEpoch"] = (today + 1) * day / 1000;
    cap["periodLengthSeconds"] = day / 1000;
    (kind == "xp" ? cap["xp"] : cap["currency"][kind]) = most;
  }
  return earned;
}
