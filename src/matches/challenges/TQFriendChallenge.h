#pragma once
#include "battle/engine/records/LeagueRules.h"

// An invitation to a battle, as it lies in the challenged player's node of the live database.
struct TQFriendChallenge {
  enum GameType : int { Casual = 0, League = 1, Custom = 2 };  // whose rules

  std::string id;  // its key there, and the name of the room in which the two meet
  std::string nickname, custId;
  int64_t timestamp = 0;  // epoch milliseconds
  std::string opponentCustId;
  std::string opponentNickname;  // in the challenger's own copy only
  int gameType = Casual;
  LeagueRules customRules;

  // The localisation key of what the battle is called.
  const char* Title() const {
    return gameType == Custom   ? "Friend Battle: Custom Rules"
           : gameType == League ? "Friend Battle: League Rules"
                                : "Friend Battle: Casual Rules";
  }

  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("nickname", nickname);
    v("custId", custId);
    v("opponentCustId", opponentCustId);
    v("timestamp", timestamp);
    v("gameType", gameType);
    v("customRules", customRules);
  }
};
