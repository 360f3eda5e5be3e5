#pragma once
#include "battle/engine/records/BotRequestResponse.h"
#include "cards/ownership/RWDeck.h"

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

// One side of a match. The same record is that player's property table in a live match's room: what changes
// there is merged into it. Its moves must fit the operator's `Moves`, too (operator/rooms/MatchRecord.cpp).
struct PlayerData {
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

  bool isBot = false;
  bool isGhostBot = false;
  std::string botAvatar;
  std::string nickname;
  std::string custId;
  std::string rank;
  std::vector<std::string> deck;  // card codes; an empty one stands for no card
  bool iFollow = false;
  bool followsMe = false;
  std::string cardBack;
  std::string gameCardBack;
  std::string deckSleeve;
  std::string homeBackgroundKey;
  std::optional<BotRequestResponse> botResponseData;
  std::vector<OrderedMap<std::string, int64_t>> roundOrder;  // one arena key with its boost each
  OrderedMap<std::string, TurnObject> turnData;              // "round-turn"
  OrderedMap<std::string, RoundObject> roundData;            // "r" and the round
  std::string rules;                                         // the host's LeagueRules as JSON text
  GameState gameState;

  void Wear(const RWDeck& deck) {
    cardBack = deck.CardBack();
    gameCardBack = deck.GameCardBack();
    deckSleeve = deck.Sleeve();
  }
  static std::string TurnKey(int round, int turn) { return fmt::format("{}-{}", round, turn); }
  static std::string RoundKey(int round) { return fmt::format("r{}", round); }

  template <class V>
  void Members(V&& v) {
    v("isBot", isBot);
    v("isGhostBot", isGhostBot);
    v("botAvatar", botAvatar);
    v("nickname", nickname);
    v("custId", custId);
    v("rank", rank);
    v("deck", deck);
    v("iFollow", iFollow);
    v("followsMe", followsMe);
    v("cardBack", cardBack);
    v("gameCardBack", gameCardBack);
    v("deckSleeve", deckSleeve);
    v("homeBackgroundKey", homeBackgroundKey);
    v("botResponseData", botResponseData);
    v.Replace("roundOrder", roundOrder);
    v.Merge("turnData", turnData);  // an entry once received is never lost
    v.Merge("roundData", roundData);
    v("rules", rules);
    v("gameState", gameState);
  }
};
