#pragma once
#include <fmt/format.h>

#include <cstdint>
#include <string>

#include "engine/data/OrderedMap.h"

// What one side of a live match does in it. Its game says this, the other game hears it and the operator
// judges by it: all of them read these records, so they see one match.

// A side's figures at the end of a turn, as that side computed them: "my" is the writer.
struct TurnScoresObject {
  static constexpr int64_t notWritten = -999;

  int64_t myScore = 0, oppScore = 0;
  int64_t myEnergyLeft = 0, oppEnergyLeft = 0;
  int64_t myPPT = 0, oppPPT = 0;
  int64_t myEPT = notWritten, oppEPT = 0;

  bool IsWritten() const { return myEPT != notWritten; }

  template <class V>
  void Members(V&& v) {
    v("myScore", myScore);
    v("oppScore", oppScore);
    v("myEnergyLeft", myEnergyLeft);
    v("oppEnergyLeft", oppEnergyLeft);
    v("myPPT", myPPT);
    v("oppPPT", oppPPT);
    v("myEPT", myEPT);
    v("oppEPT", oppEPT);
  }
};

// Where each of a side's cards is, by card code: 0 nowhere, 1 in the deck, 2 in the hand, 10 + slot in play.
using CardPositionCodes = OrderedMap<std::string, int>;
constexpr int inHand = 2, firstSlot = 10, lastSlot = 12;

struct TurnObject {
  CardPositionCodes cards;
  TurnScoresObject summary;
  int64_t drawn = 0;  // when, as the operator saw it; epoch milliseconds
  bool ready = false;
  bool complete = false;

  template <class V>
  void Members(V&& v) {
    v("cards", cards);
    v("drawn", drawn);
    v("summary", summary);
    v("ready", ready);
    v("complete", complete);
  }
};

struct RoundObject {
  bool hostWon = false;

  template <class V>
  void Members(V&& v) {
    v("hostWon", hostWon);
  }
};

struct MatchMoves {
  struct GameState {
    bool ready = false;
    bool battleStartSuccess = false;
    bool gameComplete = false;
    bool gameConceded = false;
    bool gameAborted = false;
    bool timeoutWin = false;

    template <class V>
    void Members(V&& v) {
      v("ready", ready);
      v("battleStartSuccess", battleStartSuccess);
      v("gameComplete", gameComplete);
      v("gameConceded", gameConceded);
      v("gameAborted", gameAborted);
      v("timeoutWin", timeoutWin);
    }
  };

  static constexpr int mostTurns = 100;  // then whoever is ahead has won

  OrderedMap<std::string, TurnObject> turnData;
  OrderedMap<std::string, RoundObject> roundData;
  GameState gameState;

  static std::string TurnKey(int round, int turn) { return fmt::format("{}-{}", round, turn); }
  static std::string RoundKey(int round) { return fmt::format("r{}", round); }

  // How far the side has come. 1: at the table; then one more for each turn that it has begun, and has ended.
  int Steps() const {
    if (turnData.empty()) return gameState.ready;
    return 2 * static_cast<int>(turnData.size()) + std::prev(turnData.end())->second.complete;
  }

  template <class V>
  void Members(V&& v) {
    v.Merge("turnData", turnData);  // an entry once received is never lost
    v.Merge("roundData", roundData);
    v("gameState", gameState);
  }
};
