#include "operator/rooms/MatchRecord.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <limits>
#include <map>
#include <set>
#include <vector>

#include "engine/data/Log.h"
#include "engine/data/Records.h"

namespace {

// Many times what a match takes.
constexpr size_t mostTold = 2'000'000;  // less than closes a player's line
constexpr size_t mostKept = 100'000;    // whoever comes back is told all of it, perhaps over a slow line
constexpr size_t mostTurns = 200;       // each message looks through them

// With more on its way over a slow line, the next move would come too late.
constexpr int64_t longestJam = 8000, slowLine = 8;  // milliseconds; bytes in each of them

// What a game sends of a match (its `PlayerData`), with the members that the other one reads: it couldn't
// read anything else, and would wait for the move.
struct Moves {
  struct Summary {
    template <class V>
    void Members(V&& v) {
      int64_t figure = 0;
      for (const char* name :
           {"myScore", "oppScore", "myEnergyLeft", "oppEnergyLeft", "myPPT", "oppPPT", "myEPT", "oppEPT"})
        v(name, figure);
    }
  };
  struct Round {
    bool hostWon = false;

    template <class V>
    void Members(V&& v) {
      v("hostWon", hostWon);
    }
  };
  struct State {
    template <class V>
    void Members(V&& v) {
      bool flag = false;
      for (const char* name :
           {"ready", "battleStartSuccess", "gameComplete", "gameConceded", "gameAborted", "timeoutWin"})
        v(name, flag);
    }
  };
  struct Turn {
    std::map<std::string, int> cards;
    Summary summary;
    bool ready = false, complete = false;

    template <class V>
    void Members(V&& v) {
      v("cards", cards);
      v("summary", summary);
      v("ready", ready);
      v("complete", complete);
    }
  };
  std::map<std::string, Turn> turnData;
  std::map<std::string, Round> roundData;
  State gameState;
  std::vector<std::map<std::string, int64_t>> roundOrder;

  template <class V>
  void Members(V&& v) {
    v("turnData", turnData);
    v("roundData", roundData);
    v("gameState", gameState);
    v("roundOrder", roundOrder);
  }
};

std::vector<std::string> CodesAt(const Json& cards, int lowestPlace) {
  std::vector<std::string> codes;
  for (const auto& [code, place] : cards.items())
    if (place.get<int>() >= lowestPlace) codes.push_back(code);
  return codes;
}

// Nowhere, in the deck, in the hand, or in one of the three slots.
bool IsPlace(int place) { return (place >= 0 && place <= 2) || (place >= 10 && place <= 12); }

// Every turn lists the whole deck as it was shuffled, and what was drawn stays drawn: chance hangs on that.
void CheckCards(const Json& cards, const Json& turn, const Json& firstTurn, const Json* deck) {
  constexpr int anywhere = std::numeric_limits<int>::min(), inHand = 2;
  const Json *before = FindMember(turn, "cards"), *first = FindMember(firstTurn, "cards");
  const auto codes = CodesAt(cards, anywhere);
  const bool isDeck = first ? codes == CodesAt(*first, anywhere)
                            : !deck || codes == FromJson<std::vector<std::string>>(*deck);
  std::set<int> taken;  // slots
  const bool hasPlaces = std::ranges::all_of(cards, [&](const Json& card) {
    const int place = card.get<int>();
    return IsPlace(place) && (place <= inHand || taken.insert(place).second);
  });
  if (!isDeck || !hasPlaces || (before && CodesAt(cards, inHand) != CodesAt(*before, inHand)))
    throw DataError("cards that can't be there");
}

// Once the turn is over, placed cards stay as they were, whatever is sent later. When it began is no player's
// to say.
void MergeTurn(Json& turn, const Json& changes) {
  const bool isOver = ValueOr(turn, "complete", false);
  for (const auto& [name, value] : changes.items())
    if (name != "drawn" && (!isOver || (name != "cards" && name != "complete"))) turn[name] = value;
}

// "1-2" is followed by "2-0", or by "1-3" when the round was equal until then.
bool Follows(const std::string& key, const std::string& latest) {
  if (latest.empty()) return key == "0-0";
  int round = 0, turn = 0;
  std::sscanf(latest.c_str(), "%d-%d", &round, &turn);
  return key == fmt::format("{}-0", round + 1) || key == fmt::format("{}-{}", round, turn + 1);
}

// Leaves in `changes` what is known of those turns now.
void MergeTurns(Json& turns, Json& changes, const Json* deck, int64_t now) {
  for (auto& [key, turn] : changes.items()) {
    if (!turns.contains(key)) {
      const std::string latest = turns.empty() ? "" : std::prev(turns.end()).key();
      if (!Follows(key, latest) || turns.size() >= mostTurns) throw DataError("a turn out of order");
      if (!turn.contains("cards")) throw DataError("a turn that begins without cards");  // it could never end
      if (!latest.empty()) turns[latest]["complete"] = true;  // or this one couldn't begin
      turns[key]["drawn"] = now;
    }
    Json& known = turns[key];
    if (const Json* cards = FindMember(turn, "cards")) CheckCards(*cards, known, turns.front(), deck);
    MergeTurn(known, turn);
    turn = known;
  }
}

// From "r0" to "r8". The other device keeps them all, and reports them after each turn.
void CheckRounds(const Json& rounds) {
  for (const auto& [key, round] : rounds.items())
    if (key.size() != 2 || key < "r0" || key > "r8") throw DataError("a round that no match has");
}

// A game reads an entry that is null as one that says "no", and for a missing one it waits: both would see
// another match than the record tells.
void DropNulls(Json& json) {
  if (!json.is_object()) return;
  for (auto member = json.begin(); member != json.end();) {
    DropNulls(*member);
    member = member->is_null() ? json.erase(member) : std::next(member);
  }
}

// Nothing that was said is taken back. A game that is still on its way to the table remembers only the last
// message: so each says all of it.
void Merge(Json& known, Json& changes) {
  if (known.is_null()) known = Json::object();
  for (const auto& [name, value] : changes.items()) {
    Json& present = known[name];
    if (!present.is_object() && !ValueOr(known, name, false)) present = value;  // 0 and "" say no, too
  }
  changes = known;
}

const Json& PartOf(const Json& properties, const char* name) {
  static const Json nothing = Json::object();
  const Json* part = FindMember(properties, name);
  return part && part->is_object() ? *part : nothing;
}

// A game begins a turn once the other one is at the table and has ended the turn before. A game that is still
// on its way would never hear of one that comes sooner, and one in a tunnel could play on further than it can
// tell.
bool WaitsForTurns(const Json& changes, const MatchRecord::Side& side, const MatchRecord::Side& other) {
  const Json &known = PartOf(side.properties, "turnData"), &others = PartOf(other.properties, "turnData");
  std::string before = known.empty() ? "" : std::prev(known.end()).key();
  for (const auto& [key, turn] : PartOf(changes, "turnData").items()) {
    if (known.contains(key)) continue;
    const Json* last = FindMember(others, before);
    const bool isReady = before.empty() ? other.Says("ready") : last && ValueOr(*last, "complete", false);
    if (!isReady && !others.contains(key)) return false;
    before = key;
  }
  return true;
}

// Nor does it know who has won a round before the other one has ended its last turn. Whoever hears it takes
// the own last move for one that has arrived, also in a tunnel.
bool WaitsForRounds(const Json& changes, const MatchRecord::Side& side, const MatchRecord::Side& other,
                    int turnsInRound) {
  const Json &known = PartOf(side.properties, "roundData"), &turns = PartOf(other.properties, "turnData");
  return std::ranges::all_of(PartOf(changes, "roundData").items(), [&](const auto& round) {
    const auto isEnd = [&](const auto& turn) {
      return turn.key().starts_with(round.key().substr(1) + "-") &&
             std::stoi(turn.key().substr(2)) + 1 >= turnsInRound && ValueOr(turn.value(), "complete", false);
    };
    return known.contains(round.key()) || std::ranges::any_of(turns.items(), isEnd);
  });
}

}  // namespace

// Changes the record in place, whose length the players choose: with what no game sends a part of it may
// stay, and then the match is lost, or can't begin.
Json MatchRecord::Side::Publish(Json changes, int64_t now) {
  for (const char* moves : {"turnData", "roundData", "gameState"})
    if (changes.contains(moves)) DropNulls(changes[moves]);
  FromJson<Moves>(changes);
  if (properties.contains("roundOrder")) changes.erase("roundOrder");  // the arenas stay
  for (auto& [name, value] : changes.items()) {
    Json& known = properties[name];
    if (name == "turnData") {
      MergeTurns(known, value, FindMember(properties, "deck"), now);
    } else if (name == "roundData" || name == "gameState") {
      if (name == "roundData") CheckRounds(value);
      Merge(known, value);
    } else {
      known = value;
    }
  }
  heard = now;
  Tell(JsonText(changes).size(), now);
  return changes;
}

bool MatchRecord::Begin(Terms drawn, int64_t now) {
  const auto isReady = [&](const Side& side) {
    const bool hasMoved = side.properties.contains("turnData") || side.properties.contains("roundData") ||
                          (side.properties.contains("roundOrder") && !begun);
    return drawn.decks.contains(side.customer) && side.lost == 0 && !hasMoved;
  };
  if (ended || !isReady(host) || !isReady(guest)) return false;
  for (Side* side : {&host, &guest}) {
    side->properties["deck"] = drawn.decks[side->customer];
    side->heard = now;
  }
  terms = std::move(drawn);
  if (const auto rules = TryParseJson(terms.rules))
    turnsInRound = ValueOr(*rules, "turnsPerRound", turnsInRound);
  if (!terms.arenas.is_null()) host.properties["roundOrder"] = terms.arenas;
  begun = moved = now;
  return true;
}

Json MatchRecord::Publish(Side& side, Json changes, int64_t now) {
  const int before = Progress();
  const size_t told = side.told;
  try {
    if (!terms.arenas.is_null() && changes.contains("roundOrder")) changes["roundOrder"] = terms.arenas;
    const Side& other = &side == &host ? guest : host;
    if (begun && !WaitsForTurns(changes, side, other))
      throw DataError("a turn that the other one isn't ready for");
    if (begun && !WaitsForRounds(changes, side, other, turnsInRound))
      throw DataError("a round that the other one hasn't ended");
    changes = side.Publish(std::move(changes), now);
    if (side.IsTooLoud(now)) throw DataError("no match takes so much");
    const bool isMeasured = side.told / mostKept > told / mostKept;
    if (isMeasured && JsonText(side.properties).size() > mostKept) throw DataError("no match is so long");
  } catch (const std::exception& error) {
    if (!begun) throw;
    LogInfo("Player {} has given up by sending what no game does: {}", side.customer, error.what());
    changes = side.Publish({{"gameState", {{"gameConceded", true}}}}, now);
  }
  if (side.HasEnded()) ended = now;
  if (Progress() > before) moved = now;
  return changes;
}

bool MatchRecord::Side::HasEnded() const {
  return Says("timeoutWin") || Says("gameAborted") || Says("gameConceded");
}

void MatchRecord::Side::Tell(size_t bytes, int64_t now) {
  told += bytes;
  arrives = std::max(arrives, now) + static_cast<int64_t>(bytes) / slowLine;
}

bool MatchRecord::Side::IsTooLoud(int64_t now) const { return told > mostTold || arrives - now > longestJam; }

void MatchRecord::Side::Return(int64_t now) {
  lost = 0;
  heard = now;
}

void MatchRecord::Side::Leave(int64_t now) {
  lost = now;
  hasLeft = true;
}

bool MatchRecord::Side::Says(const char* flag) const {
  const Json* state = FindMember(properties, "gameState");
  return state && ValueOr(*state, flag, false);
}

// A turn that only one has played may be none of the match.
int MatchRecord::Progress() const {
  const Json *hosts = FindMember(host.properties, "turnData"),
             *guests = FindMember(guest.properties, "turnData");
  int progress = host.Says("ready") && guest.Says("ready"), begun = 0;
  if (!hosts || !guests) return progress;
  for (const auto& [key, turn] : hosts->items()) {
    const Json* other = FindMember(*guests, key);
    if (!other) continue;
    progress = 2 * ++begun + (ValueOr(turn, "complete", false) && ValueOr(*other, "complete", false));
  }
  return progress;
}

int MatchRecord::Side::RoundsWonBy(bool byHost) const {
  const Json* rounds = FindMember(properties, "roundData");
  if (!rounds) return 0;
  return static_cast<int>(std::ranges::count_if(
      *rounds, [&](const Json& round) { return ValueOr(round, "hostWon", !byHost) == byHost; }));
}

int64_t MatchRecord::Side::ForfeitsAt() const {
  return hasLeft ? lost : std::max(heard, lost) + longestSilence;
}
