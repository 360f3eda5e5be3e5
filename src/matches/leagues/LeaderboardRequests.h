#pragma once
#include "app/BackendRequest.h"

// A player's place by experience.
struct RWLeaderboardEntry {
  std::string nickname;
  int64_t customerId = 0;
  int rank = 0;
  int xp = 0;

  template <class V>
  void Members(V&& v) {
    v("nickname", nickname);
    v("customerId", customerId);
    v("rank", rank);
    v("xp", xp);
  }
};

// A board by its name, such as "xp": the best of all players, or of the player's friends.
struct GetLeaderboardRequest : BackendRequest<std::vector<RWLeaderboardEntry>> {
  GetLeaderboardRequest(const std::string& leaderboard, bool friends)
      : BackendRequest(friends ? WebRequest::Get("leaderboard/{}?friendsOnly=true", leaderboard)
                               : WebRequest::Get("leaderboard/{}", leaderboard)) {}
};
