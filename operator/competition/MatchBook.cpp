#include "operator/competition/MatchBook.h"

#include <cmath>
#include <set>

#include "engine/data/Log.h"
#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Password.h"
#include "operator/Store.h"
#include "operator/catalogue/Ownership.h"
#include "operator/rooms/MatchRoomDesk.h"

namespace {

using Worth = Standings::Worth;

constexpr int64_t day = 24 * 3600 * 1000;
constexpr size_t longestId = 100;
constexpr size_t deckSize = 18;

constexpr const char* robotsBeaten = "robots beaten";  // in the league
constexpr const char* robotsInEvents = "robots in events";

int64_t DailyLimit(const std::string& kind) {
  if (kind.starts_with("robots")) return 40;
  return kind == Customers::coins ? 600 : kind == "xp" ? 500 : 200;
}

constexpr int64_t lowestElo = 100;

// The rating after a match.
int64_t NewElo(int64_t elo, int64_t opponent, bool won) {
  constexpr double steepness = 32;
  const double expected = 1 / (1 + std::pow(10, static_cast<double>(opponent - elo) / 400));
  return std::max<int64_t>(lowestElo, elo + std::llround(steepness * ((won ? 1 : 0) - expected)));
}

// What the rooms of a mode are called; anything else is a match between friends.
std::optional<Channel> ChannelOf(const std::string& gameType) {
  if (gameType == "LEAGUE") return Channel::League;
  if (gameType == "EVENT") return Channel::Event;
  return gameType.starts_with("CASUAL") ? std::optional(Channel::Casual) : std::nullopt;
}

bool IsAgainstPlayer(const Json& report) {
  return !ValueOr(report, "ai_opponent", false) && !ValueOr(report, "tutorial", false);
}

// Whoever makes a room says what is played there, and may have told the guest something else.
bool IsMeantBy(const Json& report, const MatchBook::Match& match) {
  const int channel = static_cast<int>(match.channel);
  return ValueOr(report, "friend", match.isFriendly) == match.isFriendly &&
         ValueOr(report, "channel", channel) == channel;
}

// Players name their matches. Under its plain name, which has no space, there is only the one of the two who
// meet in that room.
std::string NameAgainstRobot(const std::string& customer, const std::string& id) {
  return id + " " + customer;
}

Json ChangeRecord(int64_t before, int64_t after) {
  return {{"old", before}, {"new", after}, {"diff", after - before}};
}

Json OutlookRecord(int64_t present, int64_t ifWon, int64_t ifLost) {
  return {{"current", present}, {"diff", {{"win", ifWon - present}, {"lose", ifLost - present}}}};
}

// Others see it on the player's profile, so it holds nothing that the player doesn't own.
Json ReportedDeck(const Catalogue& catalogue, const Ownership& ownership, const std::string& customer,
                  const Json& report) {
  const Json* reported = FindMember(report, "deck");
  Json deck = Json::array();
  if (!reported || !reported->is_array() || reported->size() > deckSize) return deck;
  for (const Json& id : *reported) {
    const Catalogue::Card* card = id.is_number_integer() ? catalogue.FindCard(id.get<int>()) : nullptr;
    if (card && std::ranges::find(deck, Json(card->id)) == deck.end() &&
        ownership.Cards(customer, card->id).count > 0)
      deck.push_back(card->id);
  }
  return deck;
}

}  // namespace

MatchBook::MatchBook(Store& store, Customers& customers, Standings& standings, const Seasons& seasons,
                     const Ownership& ownership, const Catalogue& catalogue, MatchRoomDesk& rooms,
                     Rules rules)
    : store(store),
      customers(customers),
      standings(standings),
      seasons(seasons),
      ownership(ownership),
      catalogue(catalogue),
      rooms(rooms),
      rules(std::move(rules)) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS battle (
      id TEXT PRIMARY KEY, host TEXT NOT NULL, guest TEXT NOT NULL, status TEXT NOT NULL DEFAULT 'STARTED',
      hostWon INTEGER NOT NULL DEFAULT 0, reason TEXT);
    CREATE TABLE IF NOT EXISTS battleSide (
      battle TEXT, customer TEXT, deck TEXT NOT NULL, started INTEGER NOT NULL, answer TEXT,
      PRIMARY KEY (battle, customer)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS battleSideByCustomer ON battleSide (customer, started);
    CREATE TABLE IF NOT EXISTS offeredRobot (customer TEXT PRIMARY KEY, robot INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS winnersTime (customer TEXT PRIMARY KEY, usedUntil INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS earned (
      customer TEXT, kind TEXT, day INTEGER, amount INTEGER NOT NULL, PRIMARY KEY (customer, kind, day))
      WITHOUT ROWID)");
  store.DefineColumn("battle", "channel", "INTEGER NOT NULL DEFAULT 1");
  store.DefineColumn("battle", "friendly", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("battle", "live", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("battle", "gameType", "TEXT NOT NULL DEFAULT ''");
  store.DefineColumn("battle", "started", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("battle", "hostElo", "INTEGER NOT NULL DEFAULT 1000");
  store.DefineColumn("battle", "guestElo", "INTEGER NOT NULL DEFAULT 1000");
  store.DefineColumn("battle", "interrupted", "INTEGER NOT NULL DEFAULT 0");
  store.DefineColumn("battle", "begun", "INTEGER NOT NULL DEFAULT 0");
  store.Define("CREATE INDEX IF NOT EXISTS openBattleByHost ON battle (host) WHERE status = 'STARTED'");
  store.Run("UPDATE battle SET interrupted = 1 WHERE status = 'STARTED'");
}

std::optional<MatchBook::Match> MatchBook::Look(const std::string& id) {
  std::optional<Match> match;
  store.Each(
      [&](SQLite::Statement& row) {
        match = {.id = id,
                 .host = row.getColumn(0),
                 .guest = row.getColumn(1),
                 .status = row.getColumn(2),
                 .hostWon = row.getColumn(3).getInt() != 0,
                 .channel = static_cast<Channel>(row.getColumn(4).getInt()),
                 .isFriendly = row.getColumn(5).getInt() != 0,
                 .isLive = row.getColumn(6).getInt() != 0,
                 .gameType = row.getColumn(7),
                 .started = row.getColumn(8).getInt64(),
                 .begun = row.getColumn(12).getInt64(),
                 .hostElo = row.getColumn(9).getInt64(),
                 .guestElo = row.getColumn(10).getInt64(),
                 .isInterrupted = row.getColumn(11).getInt() != 0};
      },
      "SELECT host, guest, status, hostWon, channel, friendly, live, gameType, started, hostElo, guestElo, "
      "interrupted, begun FROM battle WHERE id = ?",
      id);
  return match;
}

MatchBook::Match MatchBook::Find(const std::string& customer, const std::string& id) {
  const auto isIn = [&](const std::optional<Match>& match) { return match && match->Has(customer); };
  // One between players first: whoever knows the name of an earlier one against a robot could give it to a
  // room.
  auto match = Look(id);
  if (!isIn(match)) match = Look(NameAgainstRobot(customer, id));
  return isIn(match) ? *match : throw Refusal(404, "No such battle", {}, 404);
}

// --- The start ---

void MatchBook::OfferRobot(const std::string& customer, int64_t robot) {
  store.Run("INSERT OR REPLACE INTO offeredRobot VALUES (?, ?)", customer, robot);
}

Json MatchBook::Start(const std::string& customer, const std::string& name, const Json& report,
                      const std::string& locale, int64_t now) {
  if (name.size() > longestId) throw BadRequest("This can't be a match");
  if (IsAgainstPlayer(report) && name.find(' ') != name.npos)
    throw BadRequest("This can't be a match between two players");
  const std::string id = IsAgainstPlayer(report) ? name : NameAgainstRobot(customer, name);
  const auto known = Look(id);
  const bool isLate = known && known->isLive && HaveOthersMet(*known);
  if (isLate && known->begun) throw BadRequest("Others have met here since, or the same two once more");
  if (isLate) {  // only one of them had come
    store.Run("DELETE FROM battle WHERE id = ?", id);
    store.Run("DELETE FROM battleSide WHERE battle = ?", id);
  }
  Match match = known && !isLate ? *known : Open(customer, id, report, now);
  if (!match.Has(customer)) throw Refusal(404, "No such battle", {}, 404);
  if (match.isLive && !IsMeantBy(report, match))
    throw BadRequest("The players have come for different matches");
  if (match.status == "VOID") throw BadRequest("The players have missed each other");
  if (match.status != "STARTED") throw Refusal(isOver, "The battle is over");
  LoseUnreported(customer, match, now);
  store.Run("INSERT OR IGNORE INTO battleSide VALUES (?, ?, ?, ?, NULL)", id, customer,
            JsonText(ReportedDeck(catalogue, ownership, customer, report)), now);
  if (match.isLive && !match.begun) Begin(match, customer, now);
  Json answer = Prospects(match, customer, now);
  answer["game_id"] = name;
  // The season may have changed since the player looked. Casual matches against robots have rules of the
  // game's own.
  if (!match.isFriendly && (match.isLive || match.channel != Channel::Casual))
    answer["rules"] = seasons.MatchRules(match.channel, match.gameType, match.started, locale);
  if (const auto record = match.begun ? rooms.Record(id) : std::nullopt) {
    answer["deck"] = record->terms.decks.at(customer);
    answer["opponentDeck"] = record->terms.decks.at(match.OpponentOf(customer));
    answer["roundOrder"] = record->terms.arenas;
  }
  return answer;
}

// In its room: others, or the same two once more.
bool MatchBook::HaveOthersMet(const Match& match) const {
  const auto record = rooms.Record(match.id);
  return record && (record->met > match.started || record->host.customer != match.host ||
                    record->guest.customer != match.guest);
}

// Once both have reported the start. Whoever is refused hasn't: that game goes, and would lose the match.
// Chance comes last: who has seen the arenas and the order of the cards can't stay away any more.
void MatchBook::Begin(Match& match, const std::string& customer, int64_t now) {
  const auto record = rooms.Record(match.id);
  if (!record) return;
  const auto isAwaited = [&](const MatchRecord::Side& side) {
    return side.IsCutOff() || (side.customer != customer && !side.hasReported);
  };
  if (isAwaited(record->host) || isAwaited(record->guest)) return rooms.Report(match.id, customer, now);
  MatchRecord::Terms terms;
  terms.rules = match.isFriendly
                    ? ValueOr(record->host.properties, "rules", "")
                    : JsonText(seasons.MatchRules(match.channel, match.gameType, match.started, "en_GB"));
  try {
    if (rules.arenas) terms.arenas = rules.arenas(terms.rules, match.gameType);
  } catch (const DataError& error) {
    throw BadRequest(std::string("Nobody can play by these rules: ") + error.what());
  }
  CheckDecks(*record);  // one of them may have gone and come again with another one
  for (const MatchRecord::Side* side : {&record->host, &record->guest}) {
    auto deck = FromJson<std::vector<std::string>>(side->properties.at("deck"));
    Chance().Shuffle(deck);
    terms.decks[side->customer] = std::move(deck);
  }
  if (!rooms.Begin(match.id, std::move(terms), now)) throw BadRequest("The opponent has gone");
  match.begun = now;
  store.Run("UPDATE battle SET begun = ? WHERE id = ?", now, match.id);
}

MatchBook::Match MatchBook::Open(const std::string& customer, const std::string& id, const Json& report,
                                 int64_t now) {
  Match match = {.id = id, .host = customer, .status = "STARTED", .started = now};
  match.isLive = IsAgainstPlayer(report);
  match.isLive ? MeetInRoom(match, customer) : MeetRobot(match, report);
  if (match.channel == Channel::Event && !match.isFriendly && !seasons.At(Channel::Event, now).IsRunning(now))
    throw Refusal(isOver, "The event is over");
  match.hostElo = standings.RatingOf(match.host, match.channel).elo;
  match.guestElo = standings.RatingOf(match.guest, match.channel).elo;
  store.Run(
      "INSERT INTO battle (id, host, guest, channel, friendly, live, gameType, started, hostElo, guestElo) "
      "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
      id, match.host, match.guest, static_cast<int>(match.channel), match.isFriendly, match.isLive,
      match.gameType, now, match.hostElo, match.guestElo);
  return match;
}

void MatchBook::MeetInRoom(Match& match, const std::string& customer) {
  const auto record = rooms.Record(match.id);
  if (!record || (record->host.customer != customer && record->guest.customer != customer))
    throw BadRequest("The players haven't met");
  const auto channel = ChannelOf(record->gameType);
  match.host = record->host.customer;
  match.guest = record->guest.customer;
  match.gameType = record->gameType;
  match.isFriendly = !channel;
  match.channel = channel.value_or(Channel::League);
  CheckDecks(*record);
}

// A tutorial has no opponent, and brings nothing.
void MatchBook::MeetRobot(Match& match, const Json& report) {
  const int channel = ValueOr(report, "channel", 1);
  if (channel < 0 || channel > 2) throw BadRequest("No such channel");
  match.channel = static_cast<Channel>(channel);
  match.guest = ValueOr(report, "ratingEloOpponentId", "0");
  match.isFriendly = match.guest == "0" || ValueOr(report, "friend", false);
  if (match.guest != "0" &&
      !store.Has("SELECT 1 FROM offeredRobot WHERE customer = ? AND CAST(robot AS TEXT) = ?", match.host,
                 match.guest))
    throw BadRequest("This opponent wasn't offered");
}

void MatchBook::CheckDecks(const MatchRecord& record) const {
  for (const MatchRecord::Side* side : {&record.host, &record.guest}) {
    const Json* deck = FindMember(side->properties, "deck");
    CheckDeck(side->customer, deck ? *deck : Json::array());
  }
}

// Of different cards, each of which the player owns.
void MatchBook::CheckDeck(const std::string& customer, const Json& codes) const {
  std::set<int> cards;
  for (const Json& code : codes) {
    const Catalogue::Card* card = code.is_string() ? catalogue.FindCard(code.get<std::string>()) : nullptr;
    if (card && ownership.Cards(customer, card->id).count > 0) cards.insert(card->id);
  }
  if (cards.size() != deckSize || codes.size() != deckSize)
    throw BadRequest("Nobody can play with this deck");
}

Json MatchBook::Prospects(const Match& match, const std::string& customer, int64_t now) {
  const std::string& opponent = match.OpponentOf(customer);
  const Channel channel = match.channel;
  const Worth worth = match.isLive ? Worth::All : Worth::OfRobot;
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
            {"leaderboardScoreNew", standings.ScoreFor(channel, won, ownScore, worth)}};
  };
  const auto score = [&](int64_t present) {
    return OutlookRecord(present, standings.ScoreFor(channel, true, present, worth),
                         standings.ScoreFor(channel, false, present, worth));
  };
  return {{"currentRank", customers.RankOf(customer)},
          {"opponentRank", customers.RankOf(opponent)},
          {"ratingChanges", {{"win", change(true)}, {"lose", change(false)}}},
          {"score", score(ownScore)},
          {"scoreOpponent", score(otherScore)},
          {"ratingElo", OutlookRecord(own, NewElo(own, other, true), NewElo(own, other, false))},
          {"ratingEloOpponent", OutlookRecord(other, NewElo(other, own, true), NewElo(other, own, false))}};
}

// --- The end ---

MatchBook::Match MatchBook::Ask(const std::string& customer, const std::string& id, SlowWork& slow,
                                int64_t now) {
  Match match = Find(customer, id);
  const auto record = match.status == "STARTED" && match.begun ? rooms.Record(match.id) : std::nullopt;
  if (record && MatchJudge(*record, now).IsOver())
    Settle(match, HostHasWon(match, customer, true, slow, now), now);
  return match;
}

Response MatchBook::End(const std::string& customer, const std::string& id, const Json& report,
                        SlowWork& slow, int64_t now) {
  Match match = Find(customer, id);
  const bool claimsWin = ValueOr(report, "won", false);
  if (match.status == "STARTED") {
    match.isGivenUp = ValueOr(report, "conceded", false);
    const auto hostWon =
        match.isLive ? HostHasWon(match, customer, claimsWin, slow, now) : claimsWin && !match.isGivenUp;
    if (hostWon == (match.host == customer))
      match.isGivenUp = false;  // or the loser would have to pay for it
    Settle(match, hostWon, now);
  } else if (match.begun) {
    rooms.ForgetRecord(match.id);  // both know
  }
  const bool won = match.WonBy(customer);
  if (match.status == "COMPLETED" && won != claimsWin)
    return Refusal(won ? youWon : youLost, won ? "You have won" : "You have lost").Answer();
  const auto answer = store.Value<std::string>(
      "SELECT answer FROM battleSide WHERE battle = ? AND customer = ?", match.id, customer);
  return answer ? ParseJson(*answer) : throw Refusal(404, "The battle wasn't started", {}, 404);
}

// Against robots: a match between two players is judged by its room, and those that never began stay open.
// Only earlier ones, as a start may arrive late and twice.
void MatchBook::LoseUnreported(const std::string& customer, const Match& next, int64_t now) {
  std::vector<std::string> open;
  store.Each([&](SQLite::Statement& row) { open.push_back(row.getColumn(0)); },
             "SELECT id FROM battle WHERE host = ? AND status = 'STARTED' AND started < ? "
             "AND NOT live AND NOT friendly AND NOT interrupted AND channel <> ?",
             customer, next.started, static_cast<int>(Channel::Casual));
  for (const std::string& id : open)
    if (auto match = Look(id)) Settle(*match, false, now);
}

Response MatchBook::Abort(const std::string& customer, const std::string& id, const std::string& reason,
                          SlowWork& slow, int64_t now) {
  constexpr const char* neverCame = "Loading Screen Error";
  Match match = Find(customer, id);
  // The other one came just as this player's patience ended: both find the match on the table.
  if (match.status == "STARTED" && match.begun && reason == neverCame)
    return Refusal(isDecided, "The battle has begun").Answer();
  if (match.status == "STARTED") {
    // Against a robot the game itself gives up only for these faults of its own.
    static const std::set<std::string> faults = {neverCame, "unusableRules", "minusEnergy"};
    const bool hasFailed = faults.contains(reason);
    const auto robotWins = match.CostsToLeave() && !hasFailed ? std::optional(false) : std::nullopt;
    match.isGivenUp = !match.isLive;
    Settle(match, match.isLive ? HostHasWon(match, customer, true, slow, now) : robotWins, now);
    if (match.status == "VOID") store.Run("UPDATE battle SET reason = ? WHERE id = ?", reason, match.id);
  }
  if (match.status == "COMPLETED") return Refusal(isDecided, "The battle is over").Answer();
  return Json::object();
}

std::optional<bool> MatchBook::HostHasWon(const Match& match, const std::string& customer, bool claimsWin,
                                          SlowWork& slow, int64_t now) {
  auto record = rooms.Record(match.id);
  // One of them never came, or the operator was started again meanwhile.
  if (!match.begun || !record || !record->begun) return {};
  if (match.isGivenUp && !record->ended)  // or the other one was first
    record->Publish(record->Of(customer), {{"gameState", {{"gameConceded", true}}}}, now);
  // The players choose how long that takes.
  const auto replay = [&] {
    const std::string& verdict = slow.Result("replay", [record, id = match.id, referee = rules.referee] {
      Replay soFar = Replay::Impossible;
      try {
        if (referee) soFar = referee(*record, id, soFar);
      } catch (const std::exception& error) {
        LogError("Match {} can't be played again: {}", id, error.what());
      }
      return std::to_string(static_cast<int>(soFar));
    });
    return static_cast<Replay>(std::stoi(verdict));
  };
  return MatchJudge(*record, now).HostHasWon(customer, claimsWin, replay);
}

// Nobody wins one match after another faster than they can be played. Whoever plays several against robots at
// once has played none of them to the end.
bool MatchBook::IsPlausible(const Match& match, int64_t now) {
  return match.isLive ? IsInStep(match.hostWon ? match.host : match.guest, ShortestMatch(match), now)
                      : match.isPlayed;
}

// What counts is what the loser did.
bool MatchBook::IsGivenUp(const Match& match) const {
  const auto record = match.isLive ? rooms.Record(match.id) : std::nullopt;
  return match.isGivenUp ||
         (record && (match.hostWon ? record->guest : record->host).said.gameState.gameConceded);
}

// Until its end: until the loser has left, or has begun another match when it was against a robot.
bool MatchBook::HasLasted(const Match& match, int64_t now) {
  std::optional<int64_t> end;
  if (const auto record = match.isLive ? rooms.Record(match.id) : std::nullopt) {
    const MatchRecord::Side& loser = match.hostWon ? record->guest : record->host;
    if (loser.hasLeft) end = loser.lost;
  } else {
    end = store.Value<int64_t>(
        "SELECT min(started) FROM battleSide WHERE customer = ? AND started >= ? AND battle <> ?", match.host,
        match.started, match.id);
  }
  return end.value_or(now) - match.started >= ShortestMatch(match);
}

int64_t MatchBook::ShortestMatch(const Match& match) const {
  const Json played = seasons.MatchRules(match.channel, match.gameType, match.started, "en_GB");
  const int64_t roundsToWin = ValueOr(played, "numberOfRounds", 5) / 2 + 1;
  return roundsToWin * ValueOr(played, "turnsPerRound", 3) * rules.shortestTurn;
}

// Another player may give up at any moment, and the victory counts. Two or three in a row can be luck; two
// accounts that feed each other get no further than by playing.
bool MatchBook::IsInStep(const std::string& winner, int64_t length, int64_t now) {
  constexpr int inARow = 3;
  const auto used = store.Value<int64_t>("SELECT usedUntil FROM winnersTime WHERE customer = ?", winner);
  const int64_t unused = now - inARow * length;
  const int64_t end = (used && *used <= now ? std::max(*used, unused) : unused) + length;
  if (end > now) return false;
  store.Run("INSERT OR REPLACE INTO winnersTime VALUES (?, ?)", winner, end);
  return true;
}

// Empty: for nobody.
void MatchBook::Settle(Match& match, std::optional<bool> hostWon, int64_t now) {
  match.status = hostWon ? "COMPLETED" : "VOID";
  match.hostWon = hostWon.value_or(false);
  store.Run("UPDATE battle SET status = ?, hostWon = ? WHERE id = ?", match.status, match.hostWon, match.id);
  const auto before = [&](const std::string& customer) {
    return Before{standings.RatingOf(customer, match.channel).elo,
                  standings.StandingOf(customer, match.channel, match.started).score};
  };
  const Before host = before(match.host), guest = before(match.guest);
  match.hasLasted = HasLasted(match, now);
  match.isPlayed = match.hasLasted && !IsGivenUp(match);
  const bool counts = hostWon && !match.isFriendly, winCounts = counts && IsPlausible(match, now);
  if (!match.isPlayed) store.Run("UPDATE battle SET reason = 'given up' WHERE id = ?", match.id);
  const auto keep = [&](const std::string& customer, const Before& own, const Before& other) {
    if (store.Has("SELECT 1 FROM customer WHERE id = ? AND hasLeft", customer)) return;
    const Json answer =
        SettleSide(match, customer, own, other, match.WonBy(customer) ? winCounts : counts, now);
    store.Run("UPDATE battleSide SET answer = ? WHERE battle = ? AND customer = ?", JsonText(answer),
              match.id, customer);
  };
  keep(match.host, host, guest);
  if (match.isLive) keep(match.guest, guest, host);
}

Json MatchBook::SettleSide(const Match& match, const std::string& customer, const Before& own,
                           const Before& other, bool counts, int64_t now) {
  const bool won = match.WonBy(customer), isLeague = match.channel == Channel::League;
  const bool pays = counts && (won || match.isPlayed);
  const Pay pay = !pays ? Pay{0, 0, 0}
                  : won ? Pay{25, 40, isLeague ? 20 : 10}
                        : Pay{10, 15, isLeague ? 5 : 2};
  // Both gain or lose by what they were when they met.
  const auto newElo = [&](int64_t present, bool isHost) {
    const int64_t mine = isHost ? match.hostElo : match.guestElo,
                  theirs = isHost ? match.guestElo : match.hostElo;
    const int64_t change = NewElo(mine, theirs, match.hostWon == isHost) - mine;
    return counts ? std::max(lowestElo, present + change) : present;
  };
  const bool isHost = match.host == customer;
  const int64_t elo = newElo(own.elo, isHost);
  // Only the player's own game saw a match against a robot: few of them bring points each day.
  Worth worth = !pays ? Worth::Nothing : match.isLive ? Worth::All : Worth::OfRobot;
  Json unused;
  if (worth == Worth::OfRobot && standings.isShared &&
      standings.ScoreFor(match.channel, won, own.score) > own.score &&
      !Earn(customer, isLeague ? robotsBeaten : robotsInEvents, 1, now, unused))
    worth = Worth::Nothing;
  if (counts)
    standings.Count(customer, match.channel, won, elo, match.started, worth,
                    won ? !match.hasLasted : !match.isPlayed);

  Json answer = {{"status", match.status},
                 {"channel", static_cast<int>(match.channel)},
                 {"rewards", {{"cm", Json::object()}, {"pm", Json::object()}, {"currency", Json::object()}}},
                 {"limit", {{"currency", Json::object()}}}};
  for (const auto& [currency, amount] :
       {std::pair(Customers::coins, pay.coins), {Customers::seasonPoints, pay.seasonPoints}}) {
    const int64_t earned = Earn(customer, currency, amount, now, answer);
    answer["rewards"]["currency"][currency] = earned;
    customers.Pay(customer, currency, earned);
  }
  const int64_t xp = Earn(customer, "xp", pay.xp, now, answer);
  answer["xp"] = xp;
  answer["xp_total"] = customers.GainXp(customer, xp, now);
  answer["streak"] = standings.RatingOf(customer, match.channel).streak;
  answer["ratingElo"] = ChangeRecord(own.elo, elo);
  answer["ratingEloOpponent"] = ChangeRecord(other.elo, newElo(other.elo, !isHost));
  if (counts && match.channel != Channel::Casual) {
    answer["score"] =
        ChangeRecord(own.score, standings.StandingOf(customer, match.channel, match.started).score);
    answer["scoreOpponent"] =
        ChangeRecord(other.score, standings.ScoreFor(match.channel, !won, other.score,
                                                     !won || match.isPlayed ? Worth::All : Worth::Nothing));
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
