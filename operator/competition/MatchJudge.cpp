#include "operator/competition/MatchJudge.h"

#include <algorithm>

std::optional<bool> MatchJudge::HostHasWon(const std::string& customer,
                                           const std::function<Replay()>& replay) const {
  if (const auto admitted = Admitted()) return admitted;
  const Replay moves = replay();
  if (moves == Replay::HostWon) return true;
  if (moves == Replay::GuestWon) return false;
  const bool isHost = match.host.customer == customer;
  const MatchRecord::Side &own = isHost ? match.host : match.guest,
                          &other = isHost ? match.guest : match.host;
  const Replay ownTurn = isHost ? Replay::HostMustMove : Replay::GuestMustMove,
               othersTurn = isHost ? Replay::GuestMustMove : Replay::HostMustMove;
  if (HasLost(other, own, moves == othersTurn)) return isHost;
  if (HasLost(own, other, moves == ownTurn) || moves != Replay::Impossible) return !isHost;
  return {};
}

// Giving up, or having lost most rounds.
std::optional<bool> MatchJudge::Admitted() const {
  const bool hostGivesUp = match.host.Says("gameConceded"), guestGivesUp = match.guest.Says("gameConceded");
  if (hostGivesUp != guestGivesUp) return guestGivesUp;
  const bool hostHasLost = match.host.RoundsWonBy(false) > rounds / 2,
             guestHasLost = match.guest.RoundsWonBy(true) > rounds / 2;
  if (hostHasLost != guestHasLost) return guestHasLost;
  return {};
}

// By leaving an unfinished match, staying away, holding it up, or ending it while the other one was there.
bool MatchJudge::HasLost(const MatchRecord::Side& side, const MatchRecord::Side& other, bool mustMove) const {
  constexpr int64_t longestTurn = 40'000;
  const int64_t end = side.ForfeitsAt(), othersEnd = other.ForfeitsAt();
  if (std::min(end, othersEnd) <= now) return end < othersEnd;
  if (mustMove && now - other.moved >= longestTurn) return true;
  const auto hasEnded = [](const MatchRecord::Side& player) {
    return player.Says("timeoutWin") || player.Says("gameAborted");
  };
  return hasEnded(side) && !hasEnded(other);
}
