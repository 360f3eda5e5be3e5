#pragma once
#include <algorithm>
#include <map>
#include <vector>

#include "engine/data/Records.h"
#include "operator/rooms/MatchMoves.h"

// What two players did in their room, as the room itself saw it: by this the operator tells who has won.
//
// Until the match begins, each player's table of properties is passed on as it is. From then on everything
// that a game says goes through one gate: it is read into the match's own records, kept as such, and said
// anew from them. So both games and the judge see the same match, and nothing else reaches the other game.
// What no game says, or not yet, counts as giving up: docs/live-matches.md has the steps of a match.
struct MatchRecord {
  struct Side {
    std::string customer;
    Json properties = Json::object();  // until the match begins: name, deck, rules and so on
    bool hasReported = false;          // to the operator that it begins
    MatchMoves said;                   // since then
    int64_t heard = 0;                 // the last sign of life
    int64_t lost = 0;                  // since when the connection is gone; 0 while it is there
    bool hasLeft = false;              // of its own accord
    size_t told = 0;                   // to the other player, in bytes
    int64_t arrives = 0;               // when a slow line has brought the other player all of that

    bool HasDeck() const { return properties.contains("deck"); }
    bool IsCutOff() const { return lost && !hasLeft; }  // and may come back
    void Return(int64_t now);
    void Leave(int64_t now);
    void Tell(size_t bytes, int64_t now);
    bool HasEnded() const;              // the match, for one reason or another
    bool IsTooLoud(int64_t now) const;  // has told the other one more than any match takes
    // How many rounds went to the host, or to the guest, as this side tells it.
    int RoundsWonBy(bool host) const;
    // When its silence has become, or will become, too long to go on. Leaving is that at once.
    int64_t ForfeitsAt() const;
  };

  // What neither player may choose.
  struct Terms {
    std::string rules;  // JSON text
    Json arenas;        // the "roundOrder"
    // Card codes in the order in which they are drawn, by customer.
    std::map<std::string, std::vector<std::string>> decks;
  };
  // The rules that a referee without knowledge of the cards needs.
  struct Length {
    int turnsPerRound = 3, numberOfRounds = 5;
    int64_t turnDuration = 45;  // seconds

    template <class V>
    void Members(V&& v) {
      v("turnsPerRound", turnsPerRound);
      v("numberOfRounds", numberOfRounds);
      v("turnDuration", turnDuration);
    }
  };

  static constexpr int64_t longestSilence = 15'000;  // as long as the room keeps a place
  static constexpr size_t aroundWords = 100;         // bytes that travel with each message

  std::string gameType;  // as the room was announced; empty between friends
  Side host, guest;
  int64_t met = 0;
  int64_t begun = 0;  // from then on each of the two plays, or has lost
  int64_t moved = 0;  // when both had last come a step further; before it begins, one of them
  Terms terms;        // once it has begun
  Length length;
  // When one of them said that it was over: what comes later changes nothing.
  int64_t ended = 0;

  Side& Of(const std::string& customer) { return host.customer == customer ? host : guest; }
  // One of the two says that it begins. False when that is known.
  bool Report(const std::string& customer, int64_t now);
  // False when these two aren't ready for each other any more.
  bool Begin(Terms drawn, int64_t now);
  // Returns what the other player is to hear of it.
  Json Publish(Side& side, const Json& message, int64_t now);
  static Json Taunts(const Json& message);
  static Json Say(const MatchMoves& moves);
  // The steps that both have made: even while they place cards.
  int Steps() const { return std::min(host.said.Steps(), guest.said.Steps()); }

 private:
  static Json Introduce(const Side& side, Json table);
  Json Play(Side& side, const Json& message, int64_t now);
  bool HaveParted() const;
};
