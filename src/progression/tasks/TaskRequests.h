#pragma once
#include "app/BackendRequest.h"
#include "progression/tasks/AchievementRecords.h"
#include "progression/tasks/UpdatedTask.h"
#include "store/Reward.h"

// What the backend is told and asked about quests and achievements. Most of it goes through the TasksManager.

// --- Quests ---

struct TasksQuestsRequest : BackendRequest<TQTask> {
  TasksQuestsRequest() : BackendRequest(WebRequest::Get("tasks/quests/")) {}
};

struct TasksTriggersRequest : BackendRequest<TQTriggers> {
  TasksTriggersRequest() : BackendRequest(WebRequest::Get("tasks/triggers/")) { isQuiet = true; }
};

// What the player did. The report's own id lets it be sent again, even after a restart, and count once.
struct TasksEventsRequest : BackendRequest<std::vector<UpdatedTask>> {
  TasksEventsRequest(const std::string& id, const Json& report)
      : BackendRequest(
            WebRequest::Post("tasks/events/").ChangesNothing().Header("requestId", id).Body(report)) {
    isQuiet = true;
  }
};

// What finishing a quest has brought.
struct TasksClaimRewardRequest : BackendRequest<TaskRewards> {
  explicit TasksClaimRewardRequest(const std::string& code)
      : BackendRequest(WebRequest::Post("tasks/claim-rewards/").Body(Json::array({code}))) {}
  void Read(const Json& json) override {
    if (!json.is_array() || json.empty()) throw DataError("no rewards");
    Populate(answer, json.front());
  }
};

// Exchanges an unfinished quest.
struct TasksRefreshRequest : BackendRequest<RefreshTaskDetail> {
  explicit TasksRefreshRequest(const std::string& code)
      : BackendRequest(WebRequest::Post("tasks/refresh/").Body(code)) {}
};

// Of the first steps: packs to begin with.
struct TaskRewardRequest : BackendRequest<Reward> {
  TaskRewardRequest(int taskId, int channelId)
      : BackendRequest(WebRequest::Get("rewards/task/claim/{}/{}", taskId, channelId).ChangesSomething()) {}
};

// --- Achievements ---

struct TasksAchievementsRequest : BackendRequest<std::vector<TQAchievementTask>> {
  TasksAchievementsRequest() : BackendRequest(WebRequest::Get("tasks/achievements/")) {}
  void Read(const Json& json) override {
    for (auto& [code, achievement] : FromJson<OrderedMap<std::string, TQAchievementTask>>(json)) {
      if (code.empty()) continue;
      answer.push_back(achievement);
      answer.back().code = code;
    }
  }
};

struct TasksAchievementsLevelsRequest : BackendRequest<TQAchievementRewardLevels> {
  TasksAchievementsLevelsRequest() : BackendRequest(WebRequest::Get("tasks/achievements/levels/")) {}
};

struct TasksAchievementsLevelsClaimRewardsRequest : BackendRequest<Reward> {
  explicit TasksAchievementsLevelsClaimRewardsRequest(int64_t threshold)
      : BackendRequest(WebRequest::Post("tasks/achievements/levels/claim-rewards/").Body(threshold)) {}
};

// The codes of the achievements that the player follows.
struct TasksGetStarredRequest : BackendRequest<std::vector<std::string>> {
  TasksGetStarredRequest() : BackendRequest(WebRequest::Get("tasks/starred/")) {}
};

struct TasksStarredRequest : BackendRequest<> {
  explicit TasksStarredRequest(const Json& stars)  // {code: bool}
      : BackendRequest(WebRequest::Post("tasks/starred/").Body(stars)) {}
};

// --- Asked by no screen: single achievements pay by their points, which have a track of their own ---

struct TasksDetailRequest : BackendRequest<TQTask> {
  explicit TasksDetailRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("tasks/detail/{}", code)) {}
};

struct TasksSpecialQuestsRequest : BackendRequest<std::vector<TQTask>> {
  TasksSpecialQuestsRequest() : BackendRequest(WebRequest::Get("tasks/special-quests/")) {}
};

struct ClaimAchievementRequest : BackendRequest<RewardResponse> {
  ClaimAchievementRequest(const std::string& action, int64_t threshold, int fkey = 0)
      : BackendRequest((fkey ? WebRequest::Get("rewards/achievement/claim/{}/{}/{}", action, threshold, fkey)
                             : WebRequest::Get("rewards/achievement/claim/{}/{}", action, threshold))
                           .ChangesSomething()) {}
};

struct AchievementDetailRequest : BackendRequest<> {
  explicit AchievementDetailRequest(const std::string& action)
      : BackendRequest(WebRequest::Get("rewards/achievement/{}", action)) {}
};

struct AchievementSummaryRequest : BackendRequest<> {
  explicit AchievementSummaryRequest(int depth)
      : BackendRequest(WebRequest::Get("rewards/achievement/summary/{}", depth)) {}
};

struct LeaveChallengeRequest : BackendRequest<> {
  explicit LeaveChallengeRequest(const std::string& action)
      : BackendRequest(WebRequest::Delete("rewards/achievement/activeChallenge/{}", action)) {}
};
