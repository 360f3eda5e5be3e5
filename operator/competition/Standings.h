#pragma once
#include <cstdint>
#include <string>

#include "engine/data/Json.h"
#include "operator/competition/Robots.h"
#include "operator/competition/Seasons.h"

class Packs;
class Store;

// Players' ratings, and their places in leagues and events.
class Standings {
 public:
  struct Rating {
    int64_t elo = 1000;
    int total = 0, won = 0, streak = 0;
    int givenUp = 0;  // of the total
    int Played() const { return total - givenUp; }
  };
  struct Standing {
    int64_t score = 0;
    int battles = 0, won = 0;
  };

  // What a result brings: all, only what it costs, or, as nobody but the player's own game saw what a robot
  // did, nothing that leads into the top tier or out of it.
  enum class Worth { All, OfRobot, Nothing };

  const bool isShared;  // there are other players to beat, so nobody gets to the top by robots alone
  Standings(Store& store, const Seasons& seasons, const Robots& robots, Packs& packs, const Texts& texts,
            bool isShared);

  Rating RatingOf(const std::string& customer, Channel channel);
  Standing StandingOf(const std::string& customer, Channel channel, int64_t now);
  // The highest that the player ever stood in; null before the first match.
  const Seasons::Tier* BestTier(const std::string& customer, Channel channel);
  // The new score. An event rewards defeats, too.
  int64_t ScoreFor(Channel channel, bool won, int64_t score, Worth worth = Worth::All) const;
  // Counts a match: Elo, and points while a season runs.
  void Count(const std::string& customer, Channel channel, bool won, int64_t newElo, int64_t now,
             Worth worth = Worth::All, bool isGivenUp = false);

  // What the game's records of leagues and events read.
  Json LeagueStatus(const std::string& customer, const std::string& locale, int64_t now);
  Json EventStatus(const std::string& customer, const std::string& locale, int64_t now);  // null: none
  Json Tiers(Channel channel, const std::string& locale) const;                           // top first
  Json Positions(const std::string& customer, Channel channel, bool friendsOnly, int64_t now);
  // The reward of the last season that still has one to give.
  Json Claim(const std::string& customer, Channel channel, int64_t now);

 private:
  struct Finished {
    int64_t season = 0;
    Standing standing;
    const Seasons::Tier* tier = nullptr;
  };
  struct Place {
    int64_t customer, score;
    std::string nickname;
  };

  Store& store;
  const Seasons& seasons;
  const Robots& robots;
  Packs& packs;
  const Texts& texts;

  std::optional<Finished> Unclaimed(const std::string& customer, Channel channel, int64_t now);
  double BestScoreOf(const Robots::Robot& robot, Channel channel) const;
  int64_t RobotScore(const Robots::Robot& robot, Channel channel, int64_t now);
  std::vector<Place> Places(const std::string& customer, Channel channel, bool friendsOnly, int64_t now);
  Json TierRecord(const Seasons::Tier& tier, const std::string& locale) const;
  int64_t RankOf(int64_t score, Channel channel, int64_t season, int64_t now);
  Json Common(Channel channel, int64_t season, const Standing& standing, const std::string& locale,
              int64_t now);
};
