#include "progression/tasks/TasksManager.h"

#include "collection/PlayerWorld.h"
#include "progression/tasks/TaskNotification.h"
#include "progression/tasks/TaskRecords.h"
#include "social/alerts/AlertsManager.h"

namespace {

TEST(TaskRecords, ReadTheSectionsOfAQuestSet) {
  const auto tasks = FromJson<TQTask>({
      {"weekly",
       {{"expiration", 900}, {"refreshesRemaining", 1}, {"unclaimed", {{{"code", "WQ_1"}, {"type", 1}}}}}},
      {"beginner", {{"active", {{{"code", "BG_006"}}, {{"code", "BG_002"}}, {{"code", "BG_003"}}}}}},
      {"daily",
       {{"active",
         {{{"code", "DQ_1"},
           {"threshold", 5},
           {"progress", 2},
           {"rewards", {{"xp", 40}, {"currency", {{"0", 250}}}}},
           {"attributes", {{"page", "League"}, {"assets", {{"img", "icon_tiger"}}}}}},
          {{"code", "DQ_2"},
           {"rewards", {{"currency", Json::array()}}},
           {"attributes", {{"assets", "none"}}}}}}}},
  });
  const TQQuestDetail& quest = tasks.Section(TaskType::DAILY).quests[0];
  EXPECT_EQ(quest.type, TaskType::DAILY);
  EXPECT_EQ(quest.page, "League");
  EXPECT_EQ(quest.img, "icon_tiger");
  EXPECT_EQ(*quest.rewards.currency.Find("0"), 250);
  EXPECT_FALSE(quest.IsCompleted());
  EXPECT_FLOAT_EQ(quest.Part(), 0.4f);
  EXPECT_EQ(tasks.Section(TaskType::DAILY).quests[1].img, "");
  EXPECT_EQ(tasks.Section(TaskType::WEEKLY).refreshesRemaining, 1);
  EXPECT_EQ(tasks.unclaimedQuests.at(0).type, TaskType::WEEKLY);
  EXPECT_EQ(tasks.Section(TaskType::BEGINNER).quests.back().code, "BG_006") << "it counts the others";
}

TEST(TaskRecords, AnExchangedQuestSaysWhatIsToBeReported) {
  const auto answer = FromJson<RefreshTaskDetail>(
      {{"refreshesRemaining", 1},
       {"replacementTask",
        {{"code", "WQ_9"},
         {"type", "weekly"},
         {"rewards", {{"xp", 70}}},
         {"trigger_event",
          {{"action", "playCard"}, {"conditions", {{{"key", "album"}}, {{"value", 3}}}}}}}}});
  EXPECT_EQ(answer.replacementTask.type, TaskType::WEEKLY);
  EXPECT_EQ(answer.replacementTask.rewards.xp, 70);
  TQTriggers triggers;
  triggers.Merge(answer.trigger);
  triggers.Merge({"playCard", {"power", "album"}});
  triggers.Merge({"playRound", {}});
  ASSERT_EQ(triggers.triggers.size(), 1);
  EXPECT_EQ(triggers.triggers[0].conditionKeys, (std::vector<std::string>{"album", "power"}));
}

struct TasksManagerTest : testing::Test, PlayerWorld {
  TasksManager* tasks = nullptr;
  bool answered = false, succeeded = false;

  // The operator has seen the player do a little of everything.
  TasksManagerTest() {
    host.Change([&] {
      for (const char* deed : {"claimReward", "spinWheel", "deck", "deck", "deck"})
        host.deeds.Saw(player->custId, deed);
      host.store.Run("UPDATE customer SET nickname = 'Guesthouse' WHERE id = ?", player->custId);
    });
    Load();
  }
  void Load() {
    tasks = &player->Get<TasksManager>();
    Expect(tasks->GetNewQuests());
  }
  bool Await(const Answer<bool>& answer) {
    WaitUntil([&] { return answer.Ready(); });
    return answer.Value();
  }
  void Expect(const Answer<bool>& answer) { EXPECT_TRUE(Await(answer)); }
  // As the operator counts it.
  int64_t Progress(const std::string& code) {
    return host.store
        .Value<int64_t>("SELECT progress FROM quest WHERE customer = ? AND code = ?", player->custId, code)
        .value_or(-1);
  }
  int64_t DecksSaved() {
    return host.store
        .Value<int64_t>("SELECT progress FROM achievement WHERE customer = ? AND code = 'DECKS_5'",
                        player->custId)
        .value_or(0);
  }
  static Json Event(TasksManager::Triggers trigger, int64_t count = 1) {
    Json event = TasksManager::ConstructTaskDictionary(trigger);
    event["actionCount"] = count;
    return event;
  }
  int Banners() { return static_cast<int>(world->Root().GetAllInChildren<TaskNotification>(true).size()); }
  void FinishFirstSteps() {
    using T = TasksManager;
    Expect(tasks->SendTaskUpdates({T::ConstructTaskDictionary(T::REWARDS, {{{"rewardType", "daily"}}}),
                                   T::ConstructTaskDictionary(T::PLAY_GAME, {{{"gameType", "tutorial"}}}),
                                   Event(T::WHEEL_SPIN), Event(T::DECK), Event(T::PROFILE)}));
    WaitUntil([&] { return tasks->GetCountOfUnclaimedQuests() == 6; });
  }
};

TEST_F(TasksManagerTest, SendsWhatTheQuestsAskForAndShowsWhatMoved) {
  EXPECT_FALSE(Await(tasks->SendTaskUpdates({})));
  Expect(tasks->SendTaskUpdates({Event(TasksManager::COMPLETE_TRADE)}));  // nobody wants to hear of it
  services->network->faults = {.lostAnswers = 10, .only = "tasks/quests"};
  TasksManager::Report(TasksManager::DECK);
  WaitUntil([&] { return Banners() > 0; });
  WaitUntil([&] { return tasks->GetCountOfUnclaimedQuests() == 1; });
  EXPECT_EQ(Progress("BG_004"), 1);
  WaitUntil([&] { return Progress("BG_006") == 1; });  // the quest that counts the others hears of it
}

TEST_F(TasksManagerTest, AReportCountsOnceThoughItsAnswerIsLost) {
  services->network->faults.only = "tasks/events";
  services->network->faults.lostAnswers = 1;
  Expect(tasks->SendTaskUpdates({Event(TasksManager::DECK, 2)}));
  EXPECT_EQ(DecksSaved(), 2);
}

TEST_F(TasksManagerTest, AReportOutlivesTheGame) {
  const std::string customer = player->custId;
  services->network->faults.only = "tasks/events";
  services->network->faults.lostAnswers = 1;
  tasks->SendTaskUpdates({Event(TasksManager::DECK, 2)});
  WaitUntil([&] { return DecksSaved() == 2; });
  Enter(customer);  // killed before the answer came, and started again
  Load();
  tasks->SendKept();
  Wait(5);
  EXPECT_EQ(DecksSaved(), 2);
  const std::string kept = customer + "_unreported_tasks";
  EXPECT_FALSE(services->preferences.Has(kept));

  // The player comes back days later. Of what happened long ago the operator would know nothing.
  constexpr int64_t day = 24 * 3600'000;
  for (const auto& [age, saved] : {std::pair(8 * day, 2), std::pair(6 * day, 3)}) {
    const int64_t time = world->clock.UtcNow() - age;
    services->preferences.SetText(
        kept, JsonText({{"old", {{"time", time}, {"events", {Event(TasksManager::DECK)}}}}}));
    Enter(customer);
    Load();
    tasks->SendKept();
    Wait(5);
    EXPECT_EQ(DecksSaved(), saved);
  }
}

TEST_F(TasksManagerTest, WhatHappensBeforeItIsKnownWhatCountsIsKept) {
  services->network->faults = {.lostAnswers = 1000, .only = "tasks/triggers"};
  Enter(std::string(player->custId));
  tasks = &player->Get<TasksManager>();
  EXPECT_FALSE(Await(tasks->SendTaskUpdates({Event(TasksManager::DECK)})));
  EXPECT_EQ(DecksSaved(), 0);
  services->network->faults = {};
  Expect(tasks->GetTriggers());
  WaitUntil([&] { return DecksSaved() == 1; });
}

TEST_F(TasksManagerTest, OldQuestsAreReplacedBeforeAnythingCounts) {
  FinishFirstSteps();
  const std::string old = tasks->quests->Section(TaskType::DAILY).quests[0].code;
  world->clock.DriveByHand(world->clock.UtcNow() + 25 * 3600'000, 0);
  EXPECT_TRUE(tasks->AreQuestsExpired());
  Await(tasks->SendTaskUpdates({Event(TasksManager::DECK)}));
  EXPECT_FALSE(tasks->AreQuestsExpired());
  EXPECT_EQ(tasks->quests->Find(old), nullptr);
}

// Every report asks for new quests, but it goes out all the same.
TEST_F(TasksManagerTest, AClockFarAheadStopsNothing) {
  operatorLead = -365LL * 24 * 3600'000;
  Load();
  Expect(tasks->SendTaskUpdates({Event(TasksManager::DECK, 2)}));
  EXPECT_EQ(DecksSaved(), 2);
}

TEST_F(TasksManagerTest, QuestsAreClaimedAndExchanged) {
  FinishFirstSteps();
  const int64_t coins = player->coinCount;
  const auto claimed = tasks->ClaimRewards("BG_001");
  WaitUntil([&] { return claimed.Ready(); });
  ASSERT_TRUE(claimed.Value());
  EXPECT_GT(claimed.Value()->xp, 0);
  EXPECT_EQ(player->coinCount, coins + 150) << "can be spent at once";
  EXPECT_EQ(tasks->GetCountOfUnclaimedQuests(), 5);
  // Another device still shows it.
  tasks->quests->unclaimedQuests.push_back(tasks->quests->unclaimedQuests[0]);
  tasks->quests->unclaimedQuests.back().code = "BG_001";
  const auto again = tasks->ClaimRewards("BG_001");
  WaitUntil([&] { return again.Ready(); });
  EXPECT_FALSE(again.Value());
  WaitUntil([&] { return tasks->GetCountOfUnclaimedQuests() == 5; });

  const QuestSection& daily = tasks->quests->Section(TaskType::DAILY);
  const std::string old = daily.quests[0].code;
  const int64_t refreshes = daily.refreshesRemaining;
  Expect(tasks->SendTaskRefresh(old));
  EXPECT_NE(daily.quests[0].code, old);
  EXPECT_FALSE(daily.quests[0].name.empty());
  EXPECT_EQ(daily.refreshesRemaining, refreshes - 1);
}

TEST_F(TasksManagerTest, ANicknameIsReportedWheneverItWasChosen) {
  player->SetNickname("Guesthouse");
  WaitUntil([&] { return Progress("BG_005") == 1; });
}

TEST_F(TasksManagerTest, AchievementsCanBeFollowed) {
  Expect(tasks->GetAchievements());
  const std::string code = tasks->achievements.at(0).code;
  Expect(tasks->SendStarredTasks(code, true));
  EXPECT_EQ(tasks->starredAchievements, std::vector{code});
  tasks->starredAchievements.clear();
  Expect(tasks->GetStarredTasks());
  EXPECT_EQ(tasks->starredAchievements, std::vector{code});
  Expect(tasks->GetAchievementRewards());
  EXPECT_EQ(tasks->GetCountOfUnclaimedAchievementRewards(), 0);

  Expect(tasks->SendStarredTasks("DECKS_5", true));
  Expect(tasks->SendTaskUpdates({Event(TasksManager::DECK)}));
  const auto banners = world->Root().GetAllInChildren<TaskNotification>(true);
  EXPECT_TRUE(std::ranges::any_of(
      banners, [](const TaskNotification* banner) { return banner->updatedTask.IsAchievement(); }));
}

// --- Alerts ---

struct AlertsTest : TasksManagerTest {
  AlertsManager& inbox = player->Get<AlertsManager>();
  int updates = 0;

  AlertsTest() {
    inbox.alertsUpdated.Add([this] { ++updates; });
  }
  Json Stored() { return host.database.Read(DataPath("alert/" + player->custId)); }
  void Receive(const Alerts::Alert& alert, int64_t age = 0) {
    host.Change([&] { host.alerts.Send(player->custId, alert, host.Now() - age); });
    Wait(1);
  }
};

TEST_F(AlertsTest, FollowTheDatabase) {
  constexpr int64_t hour = 3600'000;
  Receive({.type = Alerts::FriendRequest, .sender = "1001"}, 7 * 24 * hour + 11 * hour);
  Receive({.type = Alerts::FriendRequest, .sender = "1002"}, 7 * 24 * hour + 12 * hour);
  host.Change([&] {
    host.alerts.ForgetOld(player->custId, host.Now());  // as each session does
    host.database.Write(DataPath("alert/" + player->custId + "/77"), "nonsense", host.Now());
  });
  inbox.GetAlerts();
  Wait(1);
  ASSERT_EQ(inbox.alerts.size(), 1);
  const auto& [id, alert] = *inbox.alerts.begin();
  EXPECT_EQ(alert.custId, "1001");
  EXPECT_EQ(inbox.UnreadCount(), 1);
  inbox.MarkAsRead({id});
  Wait(1);
  EXPECT_EQ(inbox.UnreadCount(), 0);
  inbox.Remove({inbox.alerts.begin()->first});
  Wait(1);
  EXPECT_TRUE(inbox.alerts.empty());
}

TEST_F(AlertsTest, ProgressIsShownOnceAndNeverListed) {
  inbox.GetAlerts();
  const Json task = {{"code", "FRIENDS_5"}, {"type", "achievement"}, {"description", "Have 5 friends"},
                     {"progress", 5},       {"threshold", 5},        {"numNewCompletions", 1}};
  Receive({.type = Alerts::TaskProgress, .tasks = Json::array({task})});
  EXPECT_TRUE(inbox.alerts.empty());
  EXPECT_EQ(Banners(), 0) << "the game is still loading";
  inbox.HandleUpdatedTasks();
  inbox.HandleUpdatedTasks();
  EXPECT_EQ(Banners(), 1);
  Wait(1);
  EXPECT_EQ(Stored(), nullptr);
}

}  // namespace
