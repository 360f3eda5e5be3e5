#include "operator/rooms/MatchRecord.h"

#include <cstdio>
#include <set>

#include "engine/data/Log.h"
#include "operator/rooms/MatchRoom.h"

namespace {

constexpr size_t mostTold = 2'000'000;  // many times what a match takes, and less than closes a player's line

// With more on its way over a slow line, the next move would come too late.
constexpr int64_t longestJam = 8000, slowLine = 8;  // milliseconds; bytes in each of them

void Require(bool isSo, const char* otherwise) {
  if (!isSo) throw DataError(otherwise);
}

struct TurnNumber {
  int round = 0, turn = 0;

  explicit TurnNumber(const std::string& key) { std::sscanf(key.c_str(), "%d-%d", &round, &turn); }
  bool MayEndRound(int turnsPerRound) const { return turn + 1 >= turnsPerRound; }
};

// "1-2" is followed by "1-3", and by "2-0" when it may have decided the round.
bool Follows(const std::string& key, const MatchMoves& said, int turnsPerRound) {
  if (said.turnData.empty()) return said.gameState.ready && key == "0-0";
  const auto& [latest, turn] = *std::prev(said.turnData.end());
  const TurnNumber last(latest);
  return turn.complete && std::ssize(said.turnData) < MatchMoves::mostTurns &&
         (key == MatchMoves::TurnKey(last.round, last.turn + 1) ||
          (last.MayEndRound(turnsPerRound) && key == MatchMoves::TurnKey(last.round + 1, 0)));
}

bool HasPlayed(const MatchMoves& said, const std::string& round, int turnsPerRound) {
  return std::ranges::any_of(said.turnData, [&](const auto& entry) {
    const auto& [key, turn] = entry;
    const TurnNumber number(key);
    return turn.complete && number.MayEndRound(turnsPerRound) && round == MatchMoves::RoundKey(number.round);
  });
}

// Every turn lists the whole deck as it was shuffled, and what was drawn stays drawn: chance hangs on that.
bool ArePossible(const CardPositionCodes& cards, const CardPositionCodes& before,
                 const std::vector<std::string>& deck) {
  std::set<int> slots;
  return std::ranges::equal(cards, deck, [&](const auto& card, const std::string& code) {
    const int place = card.second, *last = before.Find(code);
    const bool isPlace =
        place >= firstSlot ? place <= lastSlot && slots.insert(place).second : place >= 0 && place <= inHand;
    return card.first == code && isPlace && (!last || (*last >= inHand) == (place >= inHand));
  });
}

// What was said stays, and so do the cards once the turn is over.
void GoOn(TurnObject& turn, const TurnObject& words, const std::vector<std::string>& deck) {
  if (!words.cards.empty() && !turn.complete) {
    Require(ArePossible(words.cards, turn.cards, deck), "cards that can't be there");
    turn.cards = words.cards;
  }
  turn.ready |= words.ready;
  turn.complete |= words.complete;
  if (!turn.summary.IsWritten()) turn.summary = words.summary;
}

// Without what is as in the beginning: a slow line has enough to do.
template <class T>
Json Changed(const T& record) {
  Json changed = ToJson(record);
  const Json first = ToJson(T());
  for (const auto& [name, value] : first.items())
    if (changed[name] == value) changed.erase(name);
  return changed;
}

}  // namespace

Json MatchRecord::Say(const MatchMoves& moves) {
  Json words = Changed(moves);
  if (words.contains("gameState")) words["gameState"] = Changed(moves.gameState);
  for (const auto& [key, turn] : moves.turnData) words["turnData"][key] = Changed(turn);
  return words;
}

bool MatchRecord::Report(const std::string& customer, int64_t now) {
  if (std::exchange(Of(customer).hasReported, true)) return false;
  moved = now;
  return true;
}

bool MatchRecord::Begin(Terms drawn, int64_t now) {
  const auto isReady = [&](const Side& side) {
    return drawn.decks.contains(side.customer) && side.lost == 0;
  };
  if (begun || !isReady(host) || !isReady(guest)) return false;
  terms = std::move(drawn);
  if (const auto rules = TryParseJson(terms.rules)) Populate(length, *rules);
  if (length.turnDuration <= 0) length.turnDuration = 600;  // nobody is awaited for ever
  begun = moved = host.heard = guest.heard = now;
  return true;
}

Json MatchRecord::Publish(Side& side, const Json& message, int64_t now) {
  const int before = Steps();
  Json told;
  try {
    told = begun ? Play(side, message, now) : Introduce(side, message);
    side.Tell(std::max(JsonText(message).size(), JsonText(told).size()), now);
    Require(!side.IsTooLoud(now), "more than any match takes");
  } catch (const std::exception& error) {
    if (!begun) throw;
    LogInfo("Player {} has given up by sending what no game does: {}", side.customer, error.what());
    side.said.gameState.gameConceded = true;
    told = {{"gameState", Changed(side.said.gameState)}};
  }
  if (!begun) {
    const bool hadDeck = side.HasDeck();
    ChangeRoomProperties(side.properties, told);
    if (side.HasDeck() != hadDeck) moved = now;
  }
  side.heard = now;
  if (side.HasEnded() || HaveParted()) ended = now;
  if (Steps() > before) moved = now;
  return told;
}

// Each plays with the deck and by the rules that the other one has seen.
Json MatchRecord::Introduce(const Side& side, Json table) {
  for (const char* settled : {"deck", "rules"})
    if (side.properties.contains(settled)) table.erase(settled);
  return table;
}

// Of what is refused, nothing counts.
Json MatchRecord::Play(Side& side, const Json& message, int64_t now) {
  const auto words = FromJson<MatchMoves>(message);
  const MatchMoves& other = (&side == &host ? guest : host).said;
  MatchMoves said = side.said, told;
  Populate(said.gameState, Changed(words.gameState));  // "no" takes nothing back
  // All of it: a game that is still loading remembers only the last message.
  if (message.contains("gameState")) told.gameState = said.gameState;
  for (const auto& [key, turn] : words.turnData) {
    if (!said.turnData.contains(key)) {
      Require(Follows(key, said, length.turnsPerRound), "a turn out of order");
      Require(!turn.cards.empty(), "a turn that begins without cards");
      said.turnData[key].drawn = now;
    }
    GoOn(said.turnData[key], turn, terms.decks.at(side.customer));
    told.turnData[key] = said.turnData[key];
  }
  for (const auto& [key, round] : words.roundData) {
    Require(HasPlayed(other, key, length.turnsPerRound), "a round that isn't over");
    said.roundData.emplace(key, round);
  }
  if (!words.roundData.empty()) told.roundData = said.roundData;
  Require(said.Steps() <= other.Steps() + 1, "a step that the other one isn't ready for");
  side.said = std::move(said);
  Json news = Say(told);
  news.update(Taunts(message));
  if (ValueOr(message, "heartbeat", false)) news["heartbeat"] = true;
  return news;
}

Json MatchRecord::Taunts(const Json& message) {
  Json taunts = Json::object();
  for (const char* name : {"taunt", "postGameTaunt"})
    if (const std::string key = ValueOr(message, name, ""); !key.empty()) taunts[name] = key;
  return taunts;
}

// Two games that play by the same rules go on with the same turn.
bool MatchRecord::HaveParted() const {
  const auto &hosts = host.said.turnData, &guests = guest.said.turnData;
  return !hosts.empty() && hosts.size() == guests.size() &&
         std::prev(hosts.end())->first != std::prev(guests.end())->first;
}

bool MatchRecord::Side::HasEnded() const {
  return said.gameState.timeoutWin || said.gameState.gameAborted || said.gameState.gameConceded;
}

void MatchRecord::Side::Tell(size_t bytes, int64_t now) {
  told += bytes + aroundWords;
  arrives = std::max(arrives, now) + static_cast<int64_t>(bytes + aroundWords) / slowLine;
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

int MatchRecord::Side::RoundsWonBy(bool byHost) const {
  return static_cast<int>(std::ranges::count_if(
      said.roundData, [=](const auto& round) { return round.second.hostWon == byHost; }));
}

int64_t MatchRecord::Side::ForfeitsAt() const {
  return hasLeft ? lost : std::max(heard, lost) + longestSilence;
}
