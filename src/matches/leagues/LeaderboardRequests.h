#pragma once
#include "app/BackendRequest.h"

// A player's place by experience.
struct RWLeaderboardEntry {
  std::string nickname;
  int64_t customerId = 0;
  int rank = 0;
  int xp = 0;
  int rating = 0;
  std::string metric;  // what the board goes by, and how much of it the player has
  int64_t score = 0;

  template <class V>
  void Members(V&& v) {
    v("nickname", nickname);
    v("customerId", customerId);
    v("rank", rank);
    v("xp", xp);
    v("rating", rating);
    v("metric", metric);
    v("score", score);
  }
};

// The best of all players, or of the player's friends: on a board by its name, such as "xp".
struct GetLeaderboardRequest : BackendRequest<std::vector<RWLeaderboardEntry>> {
  GetLeaderboardRequest(const std::string& leaderboard, bool friends)
      : GetLeaderboardRequest(WebRequest::Get("leaderboard/{}", leaderboard), friends) {}

 protected:
  GetLeaderboardRequest(WebRequest board, bool friends) : BackendRequest(Of(std::move(board), friends)) {}

 private:
  static WebRequest Of(WebRequest board, bool friends) {
    if (friends) board.path += "?friendsOnly=true";
    return board;
  }
};
struct GetBattleRoundLeaderboardRequest : GetLeaderboardRequest {
  GetBattleRoundLeaderboardRequest(const std::string& leaderboard, int roundNumber, bool friends)
      : GetLeaderboardRequest(WebRequest::Get("leaderboard/{}/round/{}", leaderboard, roundNumber), friends) {
  }
};
struct GetRatingLeaderboardRequest : GetLeaderboardRequest {
  explicit GetRatingLeaderboardRequest(bool friends)
      : GetLeaderboardRequest(WebRequest::Get("leaderboard/rating/{}", 100), friends) {}
};
