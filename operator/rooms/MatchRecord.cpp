#include "operator/rooms/MatchRecord.h"

#include <algorithm>

#include "engine/data/Records.h"

namespace {

constexpr size_t mostPublished = 2'000'000;  // some hundred times what a long match takes

// Placed cards stay as they were once the turn is over, whatever is sent later.
void MergeTurn(Json& turn, const Json& changes, bool isOver) {
  for (const auto& [name, value] : changes.items()) {
    if (name != "cards") {
      turn[name] = value;
    } else if (!isOver && value.is_object()) {
      Json& cards = turn["cards"];
      for (const auto& [code, place] : value.items()) cards[code] = place;
    }
  }
}

void MergeTurns(Json& turns, const Json& changes) {
  const std::string latest = turns.empty() ? "" : std::prev(turns.end()).key();
  for (const auto& [key, turn] : changes.items()) {
    if (!turn.is_object()) continue;
    const bool isOver = turns.contains(key) && (key != latest || ValueOr(turns[key], "complete", false));
    MergeTurn(turns[key], turn, isOver);
  }
}

void Merge(Json& known, const Json& changes) {
  for (const auto& [name, value] : changes.items()) known[name] = value;
}

}  // namespace

void MatchRecord::Side::Publish(const Json& changes, int64_t now) {
  heard = now;
  published += JsonText(changes).size();
  if (published > mostPublished) return;
  const int before = Progress();
  for (const auto& [name, value] : changes.items()) {
    const bool grows = name == "turnData" || name == "roundData" || name == "gameState";
    if (!grows) {
      properties[name] = value;
    } else if (value.is_object()) {
      Json& known = properties[name];
      if (!known.is_object()) known = Json::object();
      name == "turnData" ? MergeTurns(known, value) : Merge(known, value);
    }
  }
  if (Progress() > before) moved = now;
}

void MatchRecord::Side::Return(int64_t now) {
  absence += std::max<int64_t>(0, now - AwaySince());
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

int MatchRecord::Side::Progress() const {
  int progress = Says("ready");
  if (const Json* turns = FindMember(properties, "turnData"))
    for (const Json& turn : *turns) progress += 1 + ValueOr(turn, "complete", false);
  return progress;
}

int MatchRecord::Side::RoundsWonBy(bool byHost) const {
  const Json* rounds = FindMember(properties, "roundData");
  if (!rounds) return 0;
  return static_cast<int>(std::ranges::count_if(
      *rounds, [&](const Json& round) { return ValueOr(round, "hostWon", !byHost) == byHost; }));
}

int64_t MatchRecord::Side::ForfeitsAt() const {
  return AwaySince() + (hasLeft ? 0 : std::max<int64_t>(0, longestAbsence - absence));
}

// A broken connection may show by nothing but silence.
int64_t MatchRecord::Side::AwaySince() const {
  constexpr int64_t betweenHeartbeats = 3000;
  return lost > 0 ? lost : heard + betweenHeartbeats;
}
