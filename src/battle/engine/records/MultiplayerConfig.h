#pragma once
#include "engine/data/Records.h"

// A value that grows with a measure of the searching player, between two ends.
struct MatchmakingThresholds {
  int scaleMin = 0;
  int scaleMax = 0;
  int valueMin = 0;
  int valueMax = 0;

  int ValueFor(double measure) const {
    if (measure < scaleMin) return valueMin;
    if (measure >= scaleMax) return valueMax;
    const double share = (measure - scaleMin) / (static_cast<double>(scaleMax) - scaleMin);
    return static_cast<int>(std::nearbyint(valueMin + share * (static_cast<double>(valueMax) - valueMin)));
  }

  template <class V>
  void Members(V&& v) {
    v("scaleMin", scaleMin);
    v("scaleMax", scaleMax);
    v("valueMin", valueMin);
    v("valueMax", valueMax);
  }
};

struct Thresholds {
  MatchmakingThresholds elo_matchmaking_thresholds;
  MatchmakingThresholds level_matchmaking_thresholds;
  MatchmakingThresholds deck_thresholds;
  MatchmakingThresholds bot_fallback_thresholds;
  MatchmakingThresholds practice_popup_thresholds;

  template <class V>
  void Members(V&& v) {
    v("elo_matchmaking_thresholds", elo_matchmaking_thresholds);
    v("level_matchmaking_thresholds", level_matchmaking_thresholds);
    v("deck_thresholds", deck_thresholds);
    v("bot_fallback_thresholds", bot_fallback_thresholds);
    v("practice_popup_thresholds", practice_popup_thresholds);
  }
};

struct MatchmakingGameTypeThresholds {
  Thresholds league;
  Thresholds events;

  template <class V>
  void Members(V&& v) {
    v("league", league);
    v("events", events);
  }
};

// How strong the bot plays, 0 to 1.
struct BotDifficulty {
  float standard = 0;
  float tutorial = 0;
  OrderedMap<std::string, std::vector<float>> remote_difficulties;
  std::vector<float> game_number;  // by games played: the first is for a player's first game
  std::vector<float> fixed_deck_difficulties;
  float min_floor = 0;
  float max_floor = 0.9f;
  float upper_diff = 0;
  float result_change = 0.1f;

  template <class V>
  void Members(V&& v) {
    v("standard", standard);
    v("tutorial", tutorial);
    v("remote_difficulties", remote_difficulties);
    v("game_number", game_number);
    v("fixed_deck_difficulties", fixed_deck_difficulties);
    v("min_floor", min_floor);
    v("max_floor", max_floor);
    v("upper_diff", upper_diff);
    v("result_change", result_change);
  }
};

// The league tiers in which each check of a league search applies.
struct RankCriteria {
  int eloMinRank = 0, eloMaxRank = 0;
  int deckMinRank = 0, deckMaxRank = 0;
  int rankMinRank = 0, rankMaxRank = 0;
  int levelMinRank = 0, levelMaxRank = 0;

  template <class V>
  void Members(V&& v) {
    v("eloMinRank", eloMinRank);
    v("eloMaxRank", eloMaxRank);
    v("deckMinRank", deckMinRank);
    v("deckMaxRank", deckMaxRank);
    v("rankMinRank", rankMinRank);
    v("rankMaxRank", rankMaxRank);
    v("levelMinRank", levelMinRank);
    v("levelMaxRank", levelMaxRank);
  }
};

struct RoomEloInfo {
  int elo = 0;
  std::string roomName;
};

// The operator's tuning of matchmaking and live matches: the node "multiplayer_config". Whatever the node
// leaves out has a value that a match can be played with.
struct MultiplayerConfig {
  float league_notification_multiplier = 0;
  int league_notification_clear_users_list_time = 0;  // seconds
  int league_notification_delay_timer = 0;            // seconds
  int gameTTL = 15000;                                // milliseconds
  float waitingForOpponentTimeout = 15;               // seconds
  int casual_opponent_timeout = 0;                    // seconds
  int league_matchmaking_opponent_timeout = 0;
  bool bots_enabled = false;
  bool events_bots_enabled = false;
  bool events_ignore_bots = false;
  bool practice_popup_enabled = false;
  float heartbeat_timeout = 0;  // seconds; read it through HeartbeatTimeout()
  int loadingTipsTimestamp = 0;
  std::string gameSceneName = "GameScene";
  BotDifficulty bot_difficulty;
  RankCriteria rank_criteria;
  int protocol = 0;
  OrderedMap<std::string, std::string> photon;  // version of the multiplayer service, by app version
  MatchmakingGameTypeThresholds matchmaking_thresholds;

  // The longest silence of a live opponent. A configuration without one would end every match at once.
  float HeartbeatTimeout() const { return heartbeat_timeout > 0 ? heartbeat_timeout : 15; }

  template <class V>
  void Members(V&& v) {
    v("league_notification_multiplier", league_notification_multiplier);
    v("league_notification_clear_users_list_time", league_notification_clear_users_list_time);
    v("league_notification_delay_timer", league_notification_delay_timer);
    v("gameTTL", gameTTL);
    v("waitingForOpponentTimeout", waitingForOpponentTimeout);
    v("casual_opponent_timeout", casual_opponent_timeout);
    v("league_matchmaking_opponent_timeout", league_matchmaking_opponent_timeout);
    v("bots_enabled", bots_enabled);
    v("events_bots_enabled", events_bots_enabled);
    v("events_ignore_bots", events_ignore_bots);
    v("practice_popup_enabled", practice_popup_enabled);
    v("heartbeat_timeout", heartbeat_timeout);
    v("loadingTipsTimestamp", loadingTipsTimestamp);
    v("gameSceneName", gameSceneName);
    v("bot_difficulty", bot_difficulty);
    v("rank_criteria", rank_criteria);
    v("protocol", protocol);
    v("photon", photon);
    v("matchmaking_thresholds", matchmaking_thresholds);
  }
};
