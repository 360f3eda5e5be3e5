#include "progression/tasks/TasksManager.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/Backend.h"
#include "app/InBackground.h"
#include "app/LocalisationManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"
#include "progression/tasks/TaskNotification.h"
#include "progression/tasks/TaskRequests.h"
#include "services/UniqueId.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

constexpr std::array actions = {
    "playGame",      "playCard",  "playRound",   "playTurn",      "sendTaunt",         "combo",
    "claimReward",   "spinWheel", "openPack",    "claimReward",   "buyPack",           "profile",
    "completeQuest", "sendTrade", "acceptTrade", "completeTrade", "completeAllQuests", "craft",
    "rankChange",    "fuse",      "deck",        "playFriendGame"};

// For so long the backend knows what a report tells of.
constexpr int64_t reportsKept = 7 * 24 * 3600'000LL;

// Sends a request whose answer replaces one of the manager's lists.
template <class Endpoint, class Change>
Answer<bool> Load(TasksManager& tasks, Change change) {
  const Answer<bool> done;
  Send<Endpoint>().Then(&tasks, [change, done](const auto& request) {
    if (request->succeeded) change(request->answer);
    done(request->succeeded);
  });
  return done;
}

// The members that one of the trigger's conditions looks at.
Json Excerpt(const Json& detail, const TQTriggerDetail& trigger) {
  Json excerpt = Json::object();
  for (const auto& [name, value] : detail.items()) {
    const bool matters = std::ranges::any_of(
        trigger.conditionKeys, [&](const std::string& key) { return key.find(name) != key.npos; });
    if (matters) excerpt[name] = value;
  }
  return excerpt;
}

// What goes to the backend of one event.
Json Outgoing(const Json& event, const TQTriggerDetail& trigger) {
  const Json* details = FindMember(event, "actionData");
  Json kept = Json::array();
  if (details)
    for (const Json& detail : *details)
      if (Json excerpt = Excerpt(detail, trigger); !excerpt.empty()) kept.push_back(std::move(excerpt));
  if (!kept.empty()) return {{"action", trigger.action}, {"actionData", std::move(kept)}};
  const int64_t count = details ? static_cast<int64_t>(details->size()) : 1;
  return {{"action", trigger.action}, {"actionCount", ValueOr(event, "actionCount", count)}};
}

}  // namespace

TasksManager::TasksManager(Customer& player) : player(player), reports(player, "_unreported_tasks") {
  player.nicknameChanged.Add(this, &TasksManager::SendProfileTaskUpdate);
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (path.starts_with("tasks/achievements/")) {
      GetAchievementRewards();
    } else if (path.starts_with("tasks/")) {
      GetQuests();
    }
  });
  LocalisationManager::Get().languageChanged.Add(this, [this] {
    if (quests) GetQuests();
    if (!achievementRewardlevels.levels.empty()) GetAchievementRewards();
  });
}

// --- Reporting ---

void TasksManager::Report(Triggers trigger, const Json& detail, double delay) {
  Customer* player = Customer::Instance();
  if (!player) return;
  auto& tasks = player->Get<TasksManager>();
  const Json event = ConstructTaskDictionary(trigger, detail.is_null() ? detail : Json::array({detail}));
  if (delay <= 0) {
    tasks.SendTaskUpdates({event});
  } else {
    World::Current().timers.Add(&tasks, delay, 0, [&tasks, event] { tasks.SendTaskUpdates({event}); });
  }
}

Json TasksManager::ConstructTaskDictionary(Triggers trigger, const Json& details) {
  Json event = {{"action", actions.at(trigger)}};
  if (!details.is_null()) event["actionData"] = details;
  return event;
}

Answer<bool> TasksManager::SendTaskUpdates(const std::vector<Json>& events) {
  if (triggers && !AreQuestsExpired()) return Post(events);
  const Answer<bool> done;
  GetNewQuests().Then(this, [this, events, done](bool) { Post(events).Then(this, done); });
  return done;
}

Json TasksManager::CheckTriggersForTaskUpdates(const std::vector<Json>& events) const {
  Json report = Json::array();
  for (const Json& event : events)
    if (const TQTriggerDetail* trigger = triggers->Find(ValueOr(event, "action", "")))
      report.push_back(Outgoing(event, *trigger));
  return report;
}

Answer<bool> TasksManager::Post(const std::vector<Json>& events) {
  const Answer<bool> done;
  const std::string id = UniqueId();
  const int64_t now = World::Current().clock.UtcNow();
  if (!triggers && !events.empty()) {
    reports.Keep(id, {{"time", now}, {"unchecked", events}});
    done(false);
    return done;
  }
  const Json report = CheckTriggersForTaskUpdates(events);
  if (report.empty()) {
    done(!events.empty());
    return done;
  }
  reports.Keep(id, {{"time", now}, {"events", report}});
  return Deliver(id, report);
}

void TasksManager::SendKept() {
  const auto waiting = reports.All();
  for (const auto& [id, kept] : waiting) {
    if (travelling.contains(id)) continue;
    const Json* unchecked = FindMember(kept, "unchecked");
    if (unchecked && !triggers) continue;
    const Json report = unchecked ? CheckTriggersForTaskUpdates(*unchecked) : kept.at("events");
    if (World::Current().clock.UtcNow() - ValueOr(kept, "time", int64_t{0}) < reportsKept &&
        !report.empty()) {
      Deliver(id, report);
    } else {
      reports.Forget(id);
    }
  }
}

Answer<bool> TasksManager::Deliver(const std::string& id, const Json& report) {
  const Answer<bool> done;
  travelling.insert(id);
  Backend::Current().sent.insert(id);  // what it changes is no news from another device
  Send<TasksEventsRequest>(id, report).Then(this, [this, id, done](const auto& request) {
    travelling.erase(id);
    if (request->HasAnswer()) reports.Forget(id);
    Apply(request->answer);
    done(request->succeeded);
  });
  return done;
}

// What is finished always shows its banner. A match moves many tasks at once, so of the others only those
// that are nearest to their end do, and the achievements that the player keeps an eye on.
void TasksManager::Apply(std::vector<UpdatedTask> tasks) {
  constexpr int mostBanners = 3;
  int banners = 0;
  std::ranges::stable_sort(tasks, std::greater(), &UpdatedTask::Part);
  for (const UpdatedTask& task : tasks) {
    if (TQQuestDetail* quest = quests ? quests->Find(task.code) : nullptr) quest->progress = task.progress;
    const bool isStarred = std::ranges::find(starredAchievements, task.code) != starredAchievements.end();
    if (task.IsNews() || isStarred || (!task.IsAchievement() && banners < mostBanners)) {
      CreateAndShowTaskNotification(task);
      ++banners;
    }
    const bool isFirstStep = task.code.find("BG") != task.code.npos && task.code != FirstSteps::finishAll;
    if (isFirstStep && task.IsNews()) Post({ConstructTaskDictionary(COMPLETE)});
  }
  if (std::ranges::any_of(tasks, [](const UpdatedTask& task) { return task.numNewCompletions > 0; }))
    LookForRewards();
}

void TasksManager::CreateAndShowTaskNotification(const UpdatedTask& task) {
  const bool isUnwanted = task.IsAchievement() &&
                          RemoteConfigVariablesManager::GetBoolVariable("suppressAchievementNotifications");
  if (isUnwanted || task.description.empty() || task.threshold < 1) return;
  CanvasOverlay::Instance()->Notify<TaskNotification>("Notifications/TaskNotification").updatedTask = task;
}

// --- Quests ---

Answer<bool> TasksManager::GetQuests() {
  return Load<TasksQuestsRequest>(*this, [this](const TQTask& answer) { TakeQuests(answer); });
}

void TasksManager::LookForRewards() {
  if (quests && !AreQuestsExpired())
    Load<InBackground<TasksQuestsRequest>>(*this, [this](const TQTask& answer) { TakeQuests(answer); });
  Load<InBackground<TasksAchievementsLevelsRequest>>(
      *this, [this](const TQAchievementRewardLevels& answer) { TakeLevels(answer); });
}

void TasksManager::TakeQuests(const TQTask& answer) {
  quests = answer;
  updated();
}

Answer<bool> TasksManager::GetTriggers() {
  return Load<TasksTriggersRequest>(*this, [this](const TQTriggers& answer) {
    triggers = answer;
    SendKept();
    SendProfileTaskUpdate();
    CompleteLastBeginnerQuest();
  });
}

Answer<bool> TasksManager::GetNewQuests() {
  const Answer<bool> done;
  GetQuests().Then(this,
                   [this, done](bool loaded) { loaded ? GetTriggers().Then(this, done) : done(false); });
  return done;
}

// The nickname may have been chosen before the quest was there.
void TasksManager::SendProfileTaskUpdate() {
  const TQQuestDetail* quest = quests ? quests->Find(FirstSteps::chooseNickname) : nullptr;
  if (quest && !quest->IsCompleted() && player.HasNickname()) Post({ConstructTaskDictionary(PROFILE)});
}

// It counts the others. When they are all done, it is too, whatever has been lost on the way.
void TasksManager::CompleteLastBeginnerQuest() {
  if (!quests) return;
  const auto& left = quests->Section(TaskType::BEGINNER).quests;
  if (left.size() != 1 || left[0].code != FirstSteps::finishAll || left[0].IsCompleted()) return;
  Json event = ConstructTaskDictionary(COMPLETE);
  event["actionCount"] = left[0].threshold - left[0].progress;
  Post({event});
}

bool TasksManager::AreQuestsExpired() const {
  const int64_t end = quests ? quests->Section(TaskType::DAILY).expiration : 0;
  return end != 0 && World::Current().clock.UtcSeconds() > end;
}

int TasksManager::GetCountOfUnclaimedQuests() const {
  return quests ? static_cast<int>(quests->unclaimedQuests.size()) : 0;
}

Answer<std::optional<TaskRewards>> TasksManager::ClaimRewards(const std::string& code) {
  const Answer<std::optional<TaskRewards>> claimed;
  Send<TasksClaimRewardRequest>(code).Then(this, [this, code, claimed](const auto& request) {
    if (!request->succeeded) {
      if (request->HasAnswer()) GetQuests();  // claimed on another device
      return claimed(std::nullopt);
    }
    // At once: a shop may open before the coins have flown to their counter.
    for (const auto& [currency, amount] : request->answer.currency)
      if (const Currency* known = Currency::Find(currency); known && known->balance)
        Customer::Instance()->*known->balance += amount;
    if (quests) std::erase_if(quests->unclaimedQuests, [&](const auto& quest) { return quest.code == code; });
    updated();
    claimed(request->answer);
  });
  return claimed;
}

Answer<bool> TasksManager::SendTaskRefresh(const std::string& code) {
  const Answer<bool> done;
  Send<TasksRefreshRequest>(code).Then(this, [this, code, done](const auto& request) {
    TQQuestDetail* quest = request->succeeded && quests ? quests->Find(code) : nullptr;
    if (quest) {
      const RefreshTaskDetail& answer = request->answer;
      quests->Section(answer.replacementTask.type).refreshesRemaining = answer.refreshesRemaining;
      *quest = answer.replacementTask;
      if (triggers) triggers->Merge(answer.trigger);
      updated();
    }
    if (!request->succeeded && request->HasAnswer()) GetQuests();
    done(request->succeeded);
  });
  return done;
}

// --- Achievements ---

Answer<bool> TasksManager::GetAchievements() {
  return Load<TasksAchievementsRequest>(*this, [this](const auto& answer) { achievements = answer; });
}

Answer<bool> TasksManager::GetStarredTasks() {
  return Load<TasksGetStarredRequest>(*this, [this](const auto& answer) { starredAchievements = answer; });
}

Answer<bool> TasksManager::SendStarredTasks(const std::string& code, bool starred,
                                            const std::string& instead) {
  const Answer<bool> done;
  Json stars = Json::object();
  if (!instead.empty()) stars[instead] = false;
  stars[code] = starred;
  Send<TasksStarredRequest>(stars).Then(this, [this, code, starred, instead, done](const auto& request) {
    if (request->succeeded) {
      std::erase(starredAchievements, code);
      std::erase(starredAchievements, instead);
      if (starred) starredAchievements.push_back(code);
    }
    updated();
    done(request->succeeded);
  });
  return done;
}

Answer<bool> TasksManager::GetAchievementRewards() {
  return Load<TasksAchievementsLevelsRequest>(
      *this, [this](const TQAchievementRewardLevels& answer) { TakeLevels(answer); });
}

void TasksManager::TakeLevels(const TQAchievementRewardLevels& answer) {
  achievementRewardlevels = answer;
  updated();
}

int TasksManager::GetCountOfUnclaimedAchievementRewards() const {
  return static_cast<int>(
      std::ranges::count_if(achievementRewardlevels.levels, &TQAchievementLevel::is_unclaimed));
}
