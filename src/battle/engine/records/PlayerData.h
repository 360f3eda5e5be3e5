#pragma once
#include "battle/engine/records/BotRequestResponse.h"
#include "cards/ownership/RWDeck.h"
#include "operator/rooms/MatchMoves.h"

// One side of a match. The same record is that player's property table in a live match's room: what changes
// there is merged into it.
struct PlayerData : MatchMoves {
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
  std::string rules;                                         // the host's LeagueRules as JSON text

  void Wear(const RWDeck& deck) {
    cardBack = deck.CardBack();
    gameCardBack = deck.GameCardBack();
    deckSleeve = deck.Sleeve();
  }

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
    v("rules", rules);
    MatchMoves::Members(v);
  }
};
