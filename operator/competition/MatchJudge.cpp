#include "operator/competition/MatchJudge.h"

#include <algorithm>

#include "engine/data/Records.h"

MatchJudge::MatchJudge(const MatchRecord& match, int64_t now)
    : match(match), now(match.ended ? match.ended : now) {
  const auto rules = TryParseJson(match.terms.rules);
  if (!rules) return;
  rounds = ValueOr(*rules, "numberOfRounds", rounds);
  const int64_t limit = ValueOr(*rules, "turnDuration", turnDuration);
  turnDuration = limit > 0 ? limit : 600;  // without a limit, nobody is awaited for ever either
}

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
  if (const auto stayed = HostHasStayed(moves)) return stayed;
  if (claimsWin && (moves == Replay::Impossible || IsOver())) return {};
  return match.host.customer != customer;  // who ends one that is still on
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

// For too long and at the same time, and neither has left: the operator's own line may have broken.
bool MatchJudge::BothAreCutOff() const {
  const auto isCutOff = [&](const MatchRecord::Side& side, const MatchRecord::Side& other) {
    return !side.hasLeft && side.ForfeitsAt() <= now && side.heard < other.ForfeitsAt();
  };
  return isCutOff(match.host, match.guest) && isCutOff(match.guest, match.host);
}

// The other one has lost by leaving an unfinished match, staying away, holding it up, or ending it without a
// reason.
std::optional<bool> MatchJudge::HostHasStayed(Replay moves) const {
  const MatchRecord::Side &host = match.host, &guest = match.guest;
  const int64_t hostsEnd = host.ForfeitsAt(), guestsEnd = guest.ForfeitsAt();
  if (hostsEnd != guestsEnd && std::min(hostsEnd, guestsEnd) <= now) return guestsEnd < hostsEnd;
  if (moves == Replay::GuestMustMove && WaitsTooLong()) return true;
  if (moves == Replay::HostMustMove && WaitsTooLong()) return false;
  if (host.HasEnded() != guest.HasEnded()) return guest.HasEnded();
  return {};
}

// Longer than any device lets its player take: once both have drawn, abilities are shown, and the clock waits
// a while for both to be ready. And the first and the last word of a turn may be stuck in a tunnel.
bool MatchJudge::WaitsTooLong() const {
  constexpr int64_t patience = 45;
  const bool isPlacing = match.Progress() > 0 && match.Progress() % 2 == 0;
  return now - match.moved >= (patience + (isPlacing ? turnDuration : 0)) * 1000;
}
