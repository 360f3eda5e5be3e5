#include "operator/progression/Deeds.h"

#include <algorithm>

#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Store.h"
#include "operator/competition/Standings.h"

namespace {

// What a match can hold of each action: so much a turn, and so much in all.
struct PartOfMatch {
  const char* action;
  int64_t eachTurn, most;
};
constexpr PartOfMatch partsOfMatch[] = {{"playGame", 1, 1},  {"playFriendGame", 1, 1}, {"playRound", 1, 5},
                                        {"playTurn", 1, 20}, {"playCard", 4, 40},      {"combo", 4, 40},
                                        {"sendTaunt", 1, 1}};
constexpr int64_t mostTurns = 20;
constexpr int64_t day = 24 * 3600'000, reportsKept = 7 * day;  // for so long the game tries to send one

// By channel, as the game names them.
constexpr const char* gameTypes[] = {"league", "casual", "event"};
// The match that teaches the game is played against nobody.
constexpr const char* teaching = "tutorial";

const PartOfMatch* PartOf(const std::string& action) {
  const auto* part = std::ranges::find(partsOfMatch, action, &PartOfMatch::action);
  return part == std::end(partsOfMatch) ? nullptr : part;
}

int64_t CountOf(const Json& event) {
  const Json* details = FindMember(event, "actionData");
  return details ? static_cast<int64_t>(details->size()) : ValueOr(event, "actionCount", int64_t{1});
}

Json AtMost(Json event, int64_t most) {
  if (const auto details = event.find("actionData"); details != event.end()) {
    while (static_cast<int64_t>(details->size()) > most) details->erase(details->size() - 1);
  } else {
    event["actionCount"] = std::min(CountOf(event), most);
  }
  return event;
}

bool IsDailyReward(const Json& event) {
  const Json* details = FindMember(event, "actionData");
  return details && std::ranges::any_of(*details, [](const Json& detail) {
           return ValueOr(detail, "rewardType", "") == "daily";
         });
}

int ChannelOf(const Json& game) {
  const std::string type = ValueOr(game, "gameType", "");
  return type == gameTypes[0] ? 0 : type == gameTypes[2] ? 2 : 1;
}

}  // namespace

Deeds::Deeds(Store& store, Customers& customers, Standings& standings, int64_t shortestTurn)
    : store(store), customers(customers), standings(standings), shortestTurn(shortestTurn) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS deed (
      customer INTEGER, action TEXT, unreported INTEGER NOT NULL,
      PRIMARY KEY (customer, action)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS reportedMatch (
      customer INTEGER, battle TEXT, won INTEGER NOT NULL, kept INTEGER NOT NULL,
      PRIMARY KEY (customer, battle)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS reportedMatchByEnd ON reportedMatch (kept))");
}

void Deeds::Saw(const std::string& customer, const char* action) {
  store.Run("INSERT INTO deed VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET unreported = unreported + 1",
            customer, action);
}

Json Deeds::Confirm(const std::string& customer, const Json& events, int64_t now) {
  Json confirmed = Json::array();
  std::optional<Match> match;  // all that a report tells of matches is of one
  if (std::ranges::any_of(events, [](const Json& event) { return PartOf(ValueOr(event, "action", "")); }))
    match = TakeMatch(customer, events, now);
  for (const Json& event : events) {
    const std::string action = ValueOr(event, "action", "");
    const PartOfMatch* part = PartOf(action);
    if (part && (!match || match->isWithFriend != (action == "playFriendGame"))) continue;
    Json kept =
        AtMost(event, part ? std::min(part->most, part->eachTurn * match->turns) : Take(customer, event));
    if (CountOf(kept) <= 0) continue;
    if (action == "playGame" && kept.contains("actionData")) {
      Json& game = kept["actionData"][0];
      if (!match->isWon) game["win"] = false;
      if (ChannelOf(game) != match->channel) game["gameType"] = gameTypes[match->channel];
    }
    confirmed.push_back(std::move(kept));
  }
  return confirmed;
}

// How often the player can have done what an event tells, and not reported it before.
int64_t Deeds::Take(const std::string& customer, const Json& event) {
  const std::string action = ValueOr(event, "action", "");
  if (action == "profile") return customers.NicknameOf(customer).empty() ? 0 : 1;
  if (action == "completeQuest") return CountOf(event);  // the quests know it themselves
  if (action == "claimReward" && !IsDailyReward(event)) return CountOf(event);  // no task asks for it
  const int64_t seen =
      store.Value<int64_t>("SELECT unreported FROM deed WHERE customer = ? AND action = ?", customer, action)
          .value_or(0);
  const int64_t taken = std::clamp<int64_t>(CountOf(event), 0, seen);
  store.Run("UPDATE deed SET unreported = ? WHERE customer = ? AND action = ?", seen - taken, customer,
            action);
  return taken;
}

// --- Matches ---

Deeds::Matches Deeds::MatchesOf(const std::string& customer) const {
  Matches matches;
  for (const Channel channel : {Channel::League, Channel::Casual, Channel::Event}) {
    const Standings::Rating rating = standings.RatingOf(customer, channel);
    matches.played += rating.total;
    matches.won += rating.won;
  }
  if (const auto won = store.Value<int>("SELECT won FROM reportedMatch WHERE customer = ? AND battle = ?",
                                        customer, teaching)) {
    ++matches.played;
    matches.won += *won;
  }
  return matches;
}

std::optional<Deeds::Match> Deeds::TakeMatch(const std::string& customer, const Json& events, int64_t now) {
  const Json* game = nullptr;
  bool isWithFriend = false;
  for (const Json& event : events) {
    const std::string action = ValueOr(event, "action", "");
    isWithFriend |= action == "playFriendGame";
    const Json* details = action == "playGame" ? FindMember(event, "actionData") : nullptr;
    if (details && !details->empty()) game = &details->front();
  }
  const bool claimsWin = game && ValueOr(*game, "win", false);
  store.Run("DELETE FROM reportedMatch WHERE kept < ?", now);

  std::optional<Match> match;
  if (game && ValueOr(*game, "gameType", "") == teaching && !HasReported(customer, teaching)) {
    match = {.id = teaching, .channel = ChannelOf(*game), .turns = mostTurns, .isWon = true};
  } else {
    // An earlier one may never have been reported: the game was killed in the middle.
    const auto likeness = [&](const Match& one) {
      return 2 * (!game || ChannelOf(*game) == one.channel) + (one.isWon == claimsWin || one.isOpen);
    };
    const std::vector<Match> unreported = Unreported(customer, isWithFriend, now);
    const auto best = std::ranges::max_element(unreported, {}, likeness);
    if (best != unreported.end()) match = *best;
  }
  if (!match) return {};
  match->isWon = claimsWin && (match->isWon || match->isOpen) && !OwesVictory(customer);
  store.Run("INSERT INTO reportedMatch VALUES (?, ?, ?, ?)", customer, match->id, match->isWon,
            match->id == teaching ? INT64_MAX : now + reportsKept + 2 * day);
  return match;
}

bool Deeds::HasReported(const std::string& customer, const char* match) const {
  return store.Has("SELECT 1 FROM reportedMatch WHERE customer = ? AND battle = ?", customer, match);
}

// The newest first. Whoever plays several at once has played none of them to the end, and whoever gives up
// has nothing to tell.
std::vector<Deeds::Match> Deeds::Unreported(const std::string& customer, bool withFriend, int64_t now) const {
  std::vector<Match> matches;
  store.Each(
      [&](SQLite::Statement& row) {
        const bool isLive = row.getColumn(2).getInt() != 0;
        const int64_t time = row.getColumn(5).getInt64();
        if (time < (isLive ? 1 : 6) * shortestTurn) return;
        matches.push_back({.id = row.getColumn(0),
                           .channel = row.getColumn(1),
                           .turns = shortestTurn ? std::min(time / shortestTurn + 1, mostTurns) : mostTurns,
                           .isWithFriend = withFriend,
                           .isOpen = row.getColumn(3).getInt() != 0,
                           .isWon = row.getColumn(4).getInt() != 0});
      },
      R"(SELECT id, channel, live, status <> 'COMPLETED' AS open, (host = ?1) = hostWon AS won,
           ifnull((SELECT min(started) FROM battleSide WHERE customer = ?1 AND started > side.started), ?4)
             - side.started
         FROM (SELECT battle, started FROM battleSide WHERE customer = ?1 AND started > ?2
               ORDER BY started DESC LIMIT 1000) side
         JOIN battle ON id = side.battle
         WHERE (friendly AND live) = ?3
           AND (begun OR NOT live) AND (won OR open OR reason IS NULL)
           AND NOT EXISTS (SELECT 1 FROM reportedMatch WHERE customer = ?1 AND battle = id)
         ORDER BY side.started DESC)",
      customer, now - reportsKept - day, withFriend, now);
  return matches;
}

// A match is reported before its end is settled. Whoever told of a victory that wasn't one owes it.
bool Deeds::OwesVictory(const std::string& customer) {
  return store.Run(R"(UPDATE reportedMatch SET won = 0 WHERE customer = ?1 AND battle = (
                        SELECT id FROM reportedMatch JOIN battle ON id = battle WHERE customer = ?1 AND won
                          AND status = 'COMPLETED' AND hostWon <> (host = ?1) LIMIT 1))",
                   customer) > 0;
}
