#include "operator/competition/MatchJudge.h"

#include <algorithm>

MatchJudge::MatchJudge(const MatchRecord& match, int64_t now)
    : match(match), now(match.ended ? match.ended : now) {}

bool MatchJudge::IsOver() const {
  return match.ended || std::min(match.host.ForfeitsAt(), match.guest.ForfeitsAt()) <= now || WaitsTooLong();
}

std::optional<bool> MatchJudge::HostHasWon(const std::string& customer, bool claimsWin,
                                           const std::function<Replay()>& replay) const {
  if (const auto admitted = Admitted()) return admitted;
  const Replay moves = replay();
  if (moves == Replay::HostWon) return true;
  if (moves == Replay::GuestWon) return false;
  if (moves == Replay::Draw || BothAreCutOff()) return {};
  if (const auto stayed = HostHasStayed()) return stayed;
  if (claimsWin && (moves == Replay::Impossible || IsOver())) return {};
  return match.host.customer != customer;  // who ends one that is still on
}

// Giving up, or having lost most rounds.
std::optional<bool> MatchJudge::Admitted() const {
  const bool hostGivesUp = match.host.said.gameState.gameConceded,
             guestGivesUp = match.guest.said.gameState.gameConceded;
  if (hostGivesUp != guestGivesUp) return guestGivesUp;
  const int half = match.length.numberOfRounds / 2;
  const bool hostHasLost = match.host.RoundsWonBy(false) > half,
             guestHasLost = match.guest.RoundsWonBy(true) > half;
  if (hostHasLost != guestHasLost) return guestHasLost;
  return {};
}

// For too long and at the same time, and neither has left: the operator's own line may have broken.
bool MatchJudge::BothAreCutOff() const {
  const auto isCutOff = [&](const MatchRecord::Side& side, const MatchRecord::Side& other) {
    return !side.hasLeft && side.ForfeitsAt() <= now && side.heard < other.ForfeitsAt();
  };
  return isCutOff(match.host, match.guest) && isCutOff(match.guest, match.host);
}

// The other one has lost by leaving an unfinished match, staying away, holding it up, or ending it without a
// reason.
std::optional<bool> MatchJudge::HostHasStayed() const {
  const MatchRecord::Side &host = match.host, &guest = match.guest;
  const int64_t hostsEnd = host.ForfeitsAt(), guestsEnd = guest.ForfeitsAt();
  if (hostsEnd != guestsEnd && std::min(hostsEnd, guestsEnd) <= now) return guestsEnd < hostsEnd;
  const int hostsSteps = host.said.Steps(), guestsSteps = guest.said.Steps();
  if (WaitsTooLong() && hostsSteps != guestsSteps) return guestsSteps < hostsSteps;
  if (host.HasEnded() != guest.HasEnded()) return guest.HasEnded();
  return {};
}

// Longer than any device lets its player take: once both have drawn, abilities are shown, and the clock waits
// a while for both to be ready. And the first and the last word of a turn may be stuck in a tunnel.
bool MatchJudge::WaitsTooLong() const {
  constexpr int64_t patience = 45;
  const bool isPlacing = match.Steps() > 0 && match.Steps() % 2 == 0;
  return now - match.moved >= (patience + (isPlacing ? match.length.turnDuration : 0)) * 1000;
}
