#include "operator/competition/MatchJudge.h"

#include <algorithm>
#include <array>

std::optional<bool> MatchJudge::HostHasWon(const std::string& customer,
                                           const std::function<Replay()>& replay) const {
  if (const auto admitted = Admitted()) return admitted;
  const Replay moves = replay();
  if (moves == Replay::HostWon) return true;
  if (moves == Replay::GuestWon) return false;
  if (BothAreCutOff()) return {};
  if (const auto stayed = HostHasStayed(moves)) return stayed;
  if (moves == Replay::Impossible) return {};
  return match.host.customer != customer;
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

// For too long, and neither has left: the operator's own line may have broken.
bool MatchJudge::BothAreCutOff() const {
  return std::ranges::all_of(std::array{&match.host, &match.guest}, [&](const MatchRecord::Side* side) {
    return side->lost > 0 && !side->hasLeft && side->ForfeitsAt() <= now;
  });
}

// The other one has lost by leaving an unfinished match, staying away, holding it up, or ending it without a
// reason.
std::optional<bool> MatchJudge::HostHasStayed(Replay moves) const {
  constexpr int64_t longestTurn = 40'000;
  const MatchRecord::Side &host = match.host, &guest = match.guest;
  const int64_t hostsEnd = host.ForfeitsAt(), guestsEnd = guest.ForfeitsAt();
  if (hostsEnd != guestsEnd && std::min(hostsEnd, guestsEnd) <= now) return guestsEnd < hostsEnd;
  if (moves == Replay::GuestMustMove && now - host.moved >= longestTurn) return true;
  if (moves == Replay::HostMustMove && now - guest.moved >= longestTurn) return false;
  if (host.HasEnded() != guest.HasEnded()) return guest.HasEnded();
  return {};
}
