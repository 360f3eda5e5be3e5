#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

#include "engine/data/Json.h"

// What two players did in their room, as the room itself saw it: by this the operator tells who has won.
struct MatchRecord {
  struct Side {
    std::string customer;
    Json properties = Json::object();  // with every turn and round, of which the room holds the last ones
    int64_t heard = 0;                 // the last sign of life
    int64_t lost = 0;                  // since when the connection is gone; 0 while it is there
    bool hasLeft = false;              // of its own accord
    size_t told = 0;                   // to the other player, in bytes
    int64_t arrives = 0;               // when a slow line has brought the other player all of that

    // Returns what the other player is told: turns as they stand here, so that both devices and the operator
    // see the same match. Throws what no game sends.
    Json Publish(Json changes, int64_t now);
    void Return(int64_t now);
    void Leave(int64_t now);
    void Tell(size_t bytes, int64_t now);
    bool Says(const char* flag) const;  // one of "gameState"
    bool HasEnded() const;              // the match, for one reason or another
    bool IsTooLoud(int64_t now) const;  // has told the other one more than any match takes
    // How many rounds went to the host, or to the guest, as this side tells it.
    int RoundsWonBy(bool host) const;
    // When its silence has become, or will become, too long to go on. Leaving is that at once.
    int64_t ForfeitsAt() const;
  };

  // What neither player may choose.
  struct Terms {
    std::string rules;                  // JSON text
    Json arenas;                        // the "roundOrder"
    std::map<std::string, Json> decks;  // card codes in the order in which they are drawn, by customer
  };

  static constexpr int64_t longestSilence = 15'000;  // as long as the room keeps a place

  std::string gameType;  // as the room was announced; empty between friends
  Side host, guest;
  int64_t met = 0;
  int64_t begun = 0;  // from then on each of the two plays, or has lost
  int64_t moved = 0;  // when it last went on for both
  Terms terms;        // once it has begun
  int turnsInRound = 3;
  // When one of them said that it was over: what comes later changes nothing.
  int64_t ended = 0;

  Side& Of(const std::string& customer) { return host.customer == customer ? host : guest; }
  // False when these two aren't ready for each other any more.
  bool Begin(Terms drawn, int64_t now);
  // Once the match has begun, what no game sends counts as giving up: the other one is told so.
  Json Publish(Side& side, Json changes, int64_t now);
  // 1: both are at the table; then one more for each turn that both have begun, and have ended. So it is even
  // while they place cards.
  int Progress() const;
};
