#pragma once
#include <functional>
#include <optional>
#include <string>

#include "operator/rooms/MatchRecord.h"

// How a match stands when its moves are played again.
enum class Replay {
  HostWon,
  GuestWon,
  Draw,
  Unfinished,
  Impossible,  // it can't be told
};
// Knows the game's rules, which the operator doesn't. `soFar` is who is ahead: it counts when the replay
// fails.
using Referee = std::function<Replay(const MatchRecord& match, const std::string& id, Replay& soFar)>;
// Arenas at random, as the host of a match publishes them. Throws for rules that can't be played.
using ArenaDraw = std::function<Json(const std::string& rules, const std::string& gameType)>;

// Who has won a match between two players, by what both did in their room. Nobody's word counts for
// themselves: a win must be admitted by the other side, or follow from the moves, or from who has gone.
class MatchJudge {
 public:
  MatchJudge(const MatchRecord& match, int64_t now);

  // One has ended it, is away or holds it up.
  bool IsOver() const;
  // Whether the host has won; empty when nobody can tell. `customer` has asked, which means nothing, or ended
  // the match: whoever ends one that is still on gives it up. One who was cut off may think that he has lost,
  // and be wrong.
  std::optional<bool> HostHasWon(const std::string& customer, bool claimsWin,
                                 const std::function<Replay()>& replay) const;

 private:
  const MatchRecord& match;
  const int64_t now;

  std::optional<bool> Admitted() const;
  bool BothAreCutOff() const;
  std::optional<bool> HostHasStayed() const;
  bool WaitsTooLong() const;
};
