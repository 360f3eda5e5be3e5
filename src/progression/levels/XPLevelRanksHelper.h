#pragma once
#include "engine/core/Answer.h"
#include "engine/data/Records.h"
#include "ui/track/TrackProgress.h"

class Customer;

// A level that players reach by experience. Levels that follow one another share a rank.
struct RWRank {
  int level = 0;
  std::string rank;  // a localisation key without "LK_"
  std::string sub_rank;
  int64_t xp_threshold = 0;  // experience in all
  int rankIndex = 0;         // its rank's place among the ranks, from 0

  // File keys of pictures.
  struct Assets {
    std::string badge;  // the rank's shield
    std::string banner;
    std::string rewardCard, rewardImage;  // what the level gives
    std::string pack, bg, normal, locked, claimed;
    template <class V>
    void Members(V&& v) {
      v("badge", badge);
      v("banner", banner);
      v("rewardCard", rewardCard);
      v("reward", rewardImage);
      v("pack", pack);
      v("bg", bg);
      v("normal", normal);
      v("locked", locked);
      v("claimed", claimed);
    }
  } assets;
  struct Attributes {
    int box = 0;
    std::string reward;  // the name of what the level gives; a localisation key without "LK_"
    template <class V>
    void Members(V&& v) {
      v("box", box);
      v("reward", reward);
    }
  } attributes;

  template <class V>
  void Members(V&& v) {
    v("level", level);
    v("rank", rank);
    v("sub_rank", sub_rank);
    v("xp_threshold", xp_threshold);
    v("assets", assets);
    v("attributes", attributes);
  }
};

// The table of levels and ranks, loaded with the player. All may be asked at any time; a level that the table
// doesn't hold has the player's present rank and an empty row.
//
//   XPLevelRanksHelper::GetRWRankForLevel(profile.level).assets.badge
class XPLevelRanksHelper {
 public:
  static const std::vector<RWRank>& LevelsList();  // level 1 first, without gaps
  static const RWRank& GetRWRankForLevel(int level);
  static std::string GetRankForLevel(int level);
  static bool IsFirstLevelInRank(int level);
  static bool IsLastLevelInRank(int level);  // never the first level of all, nor the last
  static bool IsFinalLevel(int level);
  static int FindIndexInRank(int level);        // from 1
  static TrackProgress ProgressAt(int64_t xp);  // among the levels

  // Tells the tasks once of a rank that is new.
  static void ReportNewRank();

  // Once for a player.
  static Answer<bool> Load(Customer& customer);
};
