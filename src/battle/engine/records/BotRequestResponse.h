#pragma once
#include "engine/data/Records.h"

// A recorded player that a bot replays. Goes back to the backend as it came.
struct BotGhost {
  int64_t elo = 0;
  std::string nickname;
  std::string start_date;
  std::vector<std::string> deck;
  int64_t deck_value = 0;
  std::string rank;
  std::string battle_id;
  int64_t duration = 0;
  int64_t games = 0;

  template <class V>
  void Members(V&& v) {
    v("elo", elo);
    v("nickname", nickname);
    v("start_date", start_date);
    v("deck", deck);
    v("deck_value", deck_value);
    v("rank", rank);
    v("battle_id", battle_id);
    v("duration", duration);
    v("games", games);
  }
};

// The bot that the backend chose as an opponent.
struct BotRequestResponse {
  int64_t customerId = 0;
  std::string nickname;
  std::string rank;
  int64_t xp = 0;
  int64_t ratingElo = 0;
  std::vector<std::string> deck;
  std::optional<BotGhost> ghost;

  template <class V>
  void Members(V&& v) {
    v("customerId", customerId);
    v("nickname", nickname);
    v("rank", rank);
    v("xp", xp);
    v("ratingElo", ratingElo);
    v("deck", deck);
    v("ghost", ghost);
  }
};
