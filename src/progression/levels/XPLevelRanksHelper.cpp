#include "progression/levels/XPLevelRanksHelper.h"

#include "account/Customer.h"
#include "engine/data/Log.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"

namespace {

struct RankTable {
  std::vector<RWRank> levels;
};

}  // namespace

Answer<bool> XPLevelRanksHelper::Load(Customer& customer) {
  const Answer<bool> done;
  if (!customer.Get<RankTable>().levels.empty()) {
    done(true);
    return done;
  }
  Services::Current().database.Reference("level").Read(
      [player = Ref(customer), done](const DataSnapshot& read) {
        if (!player) return;
        try {
          if (!read.error.empty()) throw DataError(read.error);
          auto levels = FromJson<std::vector<RWRank>>(read.value);
          for (size_t i = 1; i < levels.size(); ++i)
            levels[i].rankIndex = levels[i - 1].rankIndex + (levels[i].rank != levels[i - 1].rank);
          player->Get<RankTable>().levels = std::move(levels);
        } catch (const DataError& error) {
          LogError("Error getting rank data: {}", error.what());
        }
        done(!player->Get<RankTable>().levels.empty());
      });
  return done;
}

const std::vector<RWRank>& XPLevelRanksHelper::LevelsList() {
  static const std::vector<RWRank> none;
  Customer* player = Customer::Instance();
  return player ? player->Get<RankTable>().levels : none;
}

const RWRank& XPLevelRanksHelper::GetRWRankForLevel(int level) {
  static const RWRank none;
  const std::vector<RWRank>& levels = LevelsList();
  return level >= 1 && static_cast<size_t>(level) <= levels.size() ? levels[static_cast<size_t>(level) - 1]
                                                                   : none;
}

std::string XPLevelRanksHelper::GetRankForLevel(int level) {
  if (const RWRank& row = GetRWRankForLevel(level); row.level != 0) return row.rank;
  const Customer* player = Customer::Instance();
  return player ? player->custProfile.rank : "";
}

bool XPLevelRanksHelper::IsFirstLevelInRank(int level) {
  return level == 1 || GetRankForLevel(level - 1) != GetRankForLevel(level);
}

bool XPLevelRanksHelper::IsLastLevelInRank(int level) {
  return level != 1 && !IsFinalLevel(level) && GetRankForLevel(level + 1) != GetRankForLevel(level);
}

bool XPLevelRanksHelper::IsFinalLevel(int level) { return level == static_cast<int>(LevelsList().size()); }

int XPLevelRanksHelper::FindIndexInRank(int level) {
  int first = level;
  while (first > 1 && !IsFirstLevelInRank(first)) --first;
  return level < 1 ? 1 : level - first + 1;
}

TrackProgress XPLevelRanksHelper::ProgressAt(int64_t xp) {
  std::vector<int64_t> thresholds;
  for (const RWRank& level : LevelsList()) thresholds.push_back(level.xp_threshold);
  return TrackProgress::Of(thresholds, xp);
}

// A device that hasn't seen the player yet only takes note of the rank.
void XPLevelRanksHelper::ReportNewRank() {
  const Customer* player = Customer::Instance();
  if (!player || player->custProfile.rank.empty()) return;
  Preferences& device = Services::Current().preferences;
  const std::string key = player->custId + "_reported_rank", rank = player->custProfile.rank;
  const std::string before = device.GetText(key);
  if (before == rank) return;
  device.SetText(key, rank);
  if (!before.empty()) TasksManager::Report(TasksManager::RANK, {{"rank", rank}});
}
