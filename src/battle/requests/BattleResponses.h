#pragma once
#include "battle/engine/records/LeagueRules.h"
#include "engine/data/Records.h"

// What the backend answers at the start and the end of a match that counts.

struct RatingChange {
  int customerRating = 0, opponentRating = 0;
  int customerNewRating = 0, opponentNewRating = 0;
  int leaderboardScoreOrig = 0, leaderboardScoreNew = 0;

  int DeltaPlayerRating() const { return leaderboardScoreNew - leaderboardScoreOrig; }
  int DeltaOpponentRating() const { return opponentNewRating - opponentRating; }

  template <class V>
  void Members(V&& v) {
    v("customerRating", customerRating);
    v("opponentRating", opponentRating);
    v("customerNewRating", customerNewRating);
    v("opponentNewRating", opponentNewRating);
    v("leaderboardScoreOrig", leaderboardScoreOrig);
    v("leaderboardScoreNew", leaderboardScoreNew);
  }
};

struct RatingChanges {
  RatingChange win, lose;
  template <class V>
  void Members(V&& v) {
    v("win", win);
    v("lose", lose);
  }
};

// A score or a rating now, and what a win or a loss would add.
struct BattleOutlook {
  int64_t current = 0;
  OrderedMap<std::string, int64_t> diff;
  int64_t win = 0, lose = 0;

  void SetDiff(OrderedMap<std::string, int64_t> value) {
    diff = std::move(value);
    if (const auto found = diff.find("win"); found != diff.end()) win = found->second;
    if (const auto found = diff.find("lose"); found != diff.end()) lose = found->second;
  }
  template <class V>
  void Members(V&& v) {
    v("current", current);
    v.Setter("diff", diff, [this](OrderedMap<std::string, int64_t> value) { SetDiff(std::move(value)); });
  }
};
using BattleStartScore = BattleOutlook;
using BattleStartRatingElo = BattleOutlook;

struct BattleStartRank {
  int old = 0;
  template <class V>
  void Members(V&& v) {
    v("old", old);
  }
};

struct BattleStartResponse {
  std::string game_id;
  std::string currentRank, opponentRank;
  RatingChanges ratingChanges;
  BattleStartScore score, scoreOpponent;
  BattleStartRatingElo ratingElo, ratingEloOpponent;
  BattleStartRank rank, rankOpponent;
  std::optional<Json> rules;  // of the operator; none between friends, or against a bot just for fun
  // Of a live match, once it has begun for both: the cards of both in the order of drawing, and the arenas.
  std::optional<Json> deck, opponentDeck, roundOrder;

  template <class V>
  void Members(V&& v) {
    v("game_id", game_id);
    v("deck", deck);
    v("opponentDeck", opponentDeck);
    v("roundOrder", roundOrder);
    v("currentRank", currentRank);
    v("opponentRank", opponentRank);
    v("ratingChanges", ratingChanges);
    v("score", score);
    v("scoreOpponent", scoreOpponent);
    v("ratingElo", ratingElo);
    v("ratingEloOpponent", ratingEloOpponent);
    v("rank", rank);
    v("rankOpponent", rankOpponent);
    v("rules", rules);
  }
};

struct BattleRewards {
  OrderedMap<std::string, int> cm, pm;
  OrderedMap<std::string, int> currency;  // by currency id

  template <class V>
  void Members(V&& v) {
    v("cm", cm);
    v("pm", pm);
    v("currency", currency);
  }
};

// How a score or a rating has changed.
struct BattleChange {
  int64_t old = 0, newValue = 0, diff = 0;
  template <class V>
  void Members(V&& v) {
    v("old", old);
    v("new", newValue);
    v("diff", diff);
  }
};
using BattleRatingElo = BattleChange;
using BattleScore = BattleChange;

// A day's limit was reached.
struct BattleCapDetail {
  int64_t xp = 0;
  OrderedMap<std::string, int> currency;  // the capped ones
  int64_t periodEndEpoch = 0, periodLengthSeconds = 0;

  template <class V>
  void Members(V&& v) {
    v("xp", xp);
    v("currency", currency);
    v("periodEndEpoch", periodEndEpoch);
    v("periodLengthSeconds", periodLengthSeconds);
  }
};

struct BattleLimit {
  int max = 0, current = 0;
  template <class V>
  void Members(V&& v) {
    v("max", max);
    v("current", current);
  }
};

struct BattleLimitDetail {
  std::optional<BattleLimit> xp;
  OrderedMap<std::string, BattleLimit> currency;

  template <class V>
  void Members(V&& v) {
    v("xp", xp);
    v("currency", currency);
  }
};

struct BattleEndResponse {
  std::string status;          // "COMPLETED", or "VOID" for a match that counts for nobody
  std::optional<int> channel;  // a RatingChannel: what the ratings are of
  std::optional<BattleRewards> rewards;
  int xp = 0, xp_total = 0, streak = 0;
  std::optional<BattleRatingElo> ratingElo, ratingEloOpponent;
  std::optional<BattleCapDetail> cap;
  std::optional<BattleLimitDetail> limit;
  std::optional<BattleScore> score, scoreOpponent;

  template <class V>
  void Members(V&& v) {
    v("status", status);
    v("channel", channel);
    v("rewards", rewards);
    v("xp", xp);
    v("xp_total", xp_total);
    v("streak", streak);
    v("ratingElo", ratingElo);
    v("ratingEloOpponent", ratingEloOpponent);
    v("cap", cap);
    v("limit", limit);
    v("score", score);
    v("scoreOpponent", scoreOpponent);
  }
};

struct MultiplayerSummaryChannel {
  std::string name;
  OrderedMap<std::string, Json> cost;
  LeagueRules attributes;

  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("cost", cost);
    v("attributes", attributes);
  }
};

struct MultiplayerSummaryPlayer {
  int total = 0, wins = 0;
  int64_t ratingElo = 0, currentScore = 0;

  template <class V>
  void Members(V&& v) {
    v("total", total);
    v("wins", wins);
    v("ratingElo", ratingElo);
    v("currentScore", currentScore);
  }
};

struct MultiplayerSummaryResponse {
  MultiplayerSummaryChannel channel;
  MultiplayerSummaryPlayer player;

  template <class V>
  void Members(V&& v) {
    v("channel", channel);
    v("player", player);
  }
};
