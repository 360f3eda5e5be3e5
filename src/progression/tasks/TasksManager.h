#pragma once
#include <set>

#include "account/Unsent.h"
#include "engine/core/Answer.h"
#include "progression/tasks/AchievementRecords.h"
#include "progression/tasks/UpdatedTask.h"

// Quests and achievements of the signed-in player. Whatever the player does that one of them may count is
// reported here and nowhere else:
//
//   TasksManager::Report(TasksManager::DECK);
//   TasksManager::Report(TasksManager::FUSE, {{"code", card.code}, {"rarity", "epic"}});
//
// Only what the backend asks for is sent. Each report counts once, also when its answer is lost or the game
// is killed meanwhile, and each task that it moves shows its banner. Screens read the lists, listen to
// `updated`, and act on the tasks:
//
//   auto& tasks = Customer::Instance()->Get<TasksManager>();
//   for (const TQQuestDetail& quest : tasks.quests->Section(TaskType::DAILY).quests) ...
//   if (const auto rewards = co_await tasks.ClaimRewards(quest.code)) ...
class TasksManager : public Referable {
 public:
  enum Triggers {
    PLAY_GAME,
    PLAY_CARD,
    PLAY_ROUND,
    PLAY_TURN,
    TAUNTS,
    COMBO,
    REWARDS,       // {"rewardType": "daily"}
    WHEEL_SPIN,    // {"rewardType": "spinner"}
    OPEN_PACK,     // one that was bought
    CLAIM_REWARD,  // {"rewardType": "onboarding"}
    BUY_PACK,
    PROFILE,
    COMPLETE,
    SEND_TRADE,
    ACCEPT_TRADE,
    COMPLETE_TRADE,
    COMPLETE_ALL_QUESTS,
    CRAFT,
    RANK,  // {"rank": the new one}
    FUSE,
    DECK,
    PLAY_FRIEND_GAME,
  };

  explicit TasksManager(Customer& player);

  // --- What the player does ---

  // With `delay` the banner waits until the screen's own effects are over.
  static void Report(Triggers trigger, const Json& detail = nullptr, double delay = 0);
  // {"action", "actionData"}: a list of details; without one the action alone counts.
  static Json ConstructTaskDictionary(Triggers trigger, const Json& details = nullptr);
  // Several events in one report. Answers once the tasks have moved, or with false.
  Answer<bool> SendTaskUpdates(const std::vector<Json>& events);
  void SendKept();  // what earlier reports have left behind
  static void CreateAndShowTaskNotification(const UpdatedTask& task);

  // --- Quests ---

  std::optional<TQTask> quests;  // empty until they are loaded
  Event<> updated;               // the quests, the stars, or the track of achievement points

  Answer<bool> GetQuests();
  Answer<bool> GetTriggers();   // what is to be reported for them; until then reports are kept
  Answer<bool> GetNewQuests();  // both, once they have expired
  bool AreQuestsExpired() const;
  int GetCountOfUnclaimedQuests() const;

  // The quest leaves the list. The `Customer` has its reward at once, before the coins have flown.
  Answer<std::optional<TaskRewards>> ClaimRewards(const std::string& code);
  // Exchanges an open quest: the new one takes its place.
  Answer<bool> SendTaskRefresh(const std::string& code);

  // --- Achievements ---

  std::vector<TQAchievementTask> achievements;
  std::vector<std::string> starredAchievements;  // codes of those that the player follows
  TQAchievementRewardLevels achievementRewardlevels;

  Answer<bool> GetAchievements();
  Answer<bool> GetStarredTasks();
  // `instead` loses its star in the same step.
  Answer<bool> SendStarredTasks(const std::string& code, bool starred, const std::string& instead = {});
  Answer<bool> GetAchievementRewards();
  int GetCountOfUnclaimedAchievementRewards() const;

  // What can be claimed now, of quests and of achievements. The player doesn't wait for it.
  void LookForRewards();

 private:
  const Customer& player;
  std::optional<TQTriggers> triggers;
  Unsent reports;
  std::set<std::string> travelling;  // those that are on their way

  Json CheckTriggersForTaskUpdates(const std::vector<Json>& events) const;
  Answer<bool> Post(const std::vector<Json>& events);
  Answer<bool> Deliver(const std::string& id, const Json& report);
  void Apply(std::vector<UpdatedTask> tasks);
  void TakeQuests(const TQTask& answer);
  void TakeLevels(const TQAchievementRewardLevels& answer);
  void SendProfileTaskUpdate();
  void CompleteLastBeginnerQuest();
};
