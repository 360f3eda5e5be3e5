#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "operator/Message.h"
#include "operator/competition/MatchJudge.h"
#include "operator/competition/Standings.h"

class Catalogue;
class Customers;
class MatchRoomDesk;
class Ownership;
class SlowWork;
class Store;

// The matches that count: who plays whom, who won, and what that brings. Each player reports the start and
// the end; whoever reports the end first settles it for both, and the other one finds the answer.
//
// A match between two players begins when both have reported its start. Until then nothing is decided, and it
// costs nothing to stay away. From then on both are bound: what chance decides is drawn, and the match ends
// with a winner, but for a fault of the operator's own.
class MatchBook {
 public:
  // What the game is told when its report contradicts how the match counts.
  static constexpr int youLost = 345, youWon = 346;
  static constexpr int isOver = 508;
  static constexpr int isDecided = 335;  // to an abort: the end is known, or the match is on after all

  struct Match {
    std::string id, host, guest, status;  // STARTED, COMPLETED, VOID
    bool hostWon = false;
    Channel channel = Channel::Casual;
    bool isFriendly = false;  // brings nothing
    bool isLive = false;      // the guest is a player, too
    std::string gameType;     // of a live match
    int64_t started = 0;
    int64_t begun = 0;                  // a live one: when the second player reported the start
    int64_t hostElo = 0, guestElo = 0;  // at the start
    bool isInterrupted = false;         // the operator was started again meanwhile
    bool isGivenUp = false;             // by the player whose report ends it
    bool hasLasted = false;             // at the end: no less than a match takes
    bool isPlayed = false;              // and the loser didn't give it up
    bool Has(const std::string& customer) const { return host == customer || guest == customer; }
    const std::string& OpponentOf(const std::string& customer) const {
      return host == customer ? guest : host;
    }
    bool WonBy(const std::string& customer) const { return hostWon == (host == customer); }
    // Whether walking out on a robot loses the match.
    bool CostsToLeave() const {
      return !isLive && !isFriendly && channel != Channel::Casual && !isInterrupted;
    }
  };
  struct Rules {
    Referee referee;           // for what two players don't agree on
    ArenaDraw arenas;          // empty: none are drawn
    int64_t shortestTurn = 0;  // milliseconds; wins that came faster bring nothing
  };

  MatchBook(Store& store, Customers& customers, Standings& standings, const Seasons& seasons,
            const Ownership& ownership, const Catalogue& catalogue, MatchRoomDesk& rooms, Rules rules);

  // A robot is an opponent only for whom it was chosen.
  void OfferRobot(const std::string& customer, int64_t robot);
  // `report` is what the game says of the match. Returns what a win or a loss would bring.
  Json Start(const std::string& customer, const std::string& name, const Json& report,
             const std::string& locale, int64_t now);
  // Answers with what the match brought, and with the same again whenever it is asked again.
  Response End(const std::string& customer, const std::string& id, const Json& report, SlowWork& slow,
               int64_t now);
  // Says that a match can't go on. It is void only when nobody can tell who has won.
  Response Abort(const std::string& customer, const std::string& id, const std::string& reason,
                 SlowWork& slow, int64_t now);
  // Of a match that the customer plays in; refuses any other.
  Match Find(const std::string& customer, const std::string& id);
  // The same for a player who asks how it stands. That costs nothing, and settles what is over without a
  // report.
  Match Ask(const std::string& customer, const std::string& id, SlowWork& slow, int64_t now);

 private:
  struct Pay {
    int xp, coins, seasonPoints;
  };
  struct Before {
    int64_t elo, score;
  };

  Store& store;
  Customers& customers;
  Standings& standings;
  const Seasons& seasons;
  const Ownership& ownership;
  const Catalogue& catalogue;
  MatchRoomDesk& rooms;
  const Rules rules;

  std::optional<Match> Look(const std::string& id);
  Match Open(const std::string& customer, const std::string& id, const Json& report, int64_t now);
  void MeetInRoom(Match& match, const std::string& customer);
  bool HaveOthersMet(const Match& match) const;
  void Begin(Match& match, const std::string& customer, int64_t now);
  void MeetRobot(Match& match, const Json& report);
  void CheckDecks(const MatchRecord& record) const;
  void CheckDeck(const std::string& customer, const Json& codes) const;
  Json Prospects(const Match& match, const std::string& customer, int64_t now);

  void LoseUnreported(const std::string& customer, const Match& next, int64_t now);
  std::optional<bool> HostHasWon(const Match& match, const std::string& customer, bool claimsWin,
                                 SlowWork& slow, int64_t now);
  bool IsPlausible(const Match& match, int64_t now);
  bool IsGivenUp(const Match& match) const;
  bool HasLasted(const Match& match, int64_t now);
  int64_t ShortestMatch(const Match& match) const;
  bool IsInStep(const std::string& winner, int64_t length, int64_t now);
  void Settle(Match& match, std::optional<bool> hostWon, int64_t now);
  Json SettleSide(const Match& match, const std::string& customer, const Before& own, const Before& other,
                  bool counts, int64_t now);
  // Pays at most what is left of the day's limit, and tells both.
  int64_t Earn(const std::string& customer, const std::string& kind, int64_t amount, int64_t now,
               Json& answer);
};
