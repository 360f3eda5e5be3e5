#include "social/alerts/AlertsManager.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/data/Log.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"

namespace {

RWAlert ReadAlert(const std::string& key, const Json& record) {
  auto alert = FromJson<RWAlert>(record);
  alert.id = FromJson<int>(key);
  return alert;
}

}  // namespace

void AlertsManager::GetAlerts() {
  reference = Services::Current().database.Reference("alert/" + customer.custId);
  reference.On(DataEvent::Value, this, [this](const DataSnapshot& inbox) {
    inbox.error.empty() ? Take(inbox.value) : LogError("Error getting alerts! {}", inbox.error);
  });
}

void AlertsManager::Take(const Json& inbox) {
  isLoaded = true;
  alerts = {};
  updatedTasks = {};
  for (const auto& [key, record] : inbox.items()) {
    try {
      Take(ReadAlert(key, record));
    } catch (const DataError& error) {
      LogWarning("Alert {} can't be read: {}", key, error.what());
    }
  }
  if (AppStaticData::Get().appLoaded) HandleUpdatedTasks();
  alertsUpdated();
}

void AlertsManager::Take(const RWAlert& alert) {
  if (alert.type == RWAlert::TaskProgress) {
    if (!shownTasks.contains(alert.id))
      updatedTasks[alert.id] = FromJson<std::vector<UpdatedTask>>(ParseJson(alert.task_progress));
    return;
  }
  alerts[alert.id] = alert;
}

int AlertsManager::UnreadCount() const {
  return static_cast<int>(
      std::ranges::count_if(alerts, [](const auto& entry) { return !entry.second.read; }));
}

std::vector<int> AlertsManager::UnreadOffers() const {
  std::vector<int> offers;
  for (const auto& [id, alert] : alerts)
    if (!alert.read && alert.IsOffer()) offers.push_back(id);
  return offers;
}

void AlertsManager::MarkAsRead(const std::vector<int>& ids) const { Change(ids, "/read", true); }

void AlertsManager::Remove(const std::vector<int>& ids) const { Change(ids, "", nullptr); }

// In one go: who comes back after a year has thousands.
void AlertsManager::Change(const std::vector<int>& ids, const char* part, const Json& value) const {
  Json changes = Json::object();
  for (const int id : ids) AppendMember(changes, std::to_string(id) + part, value);
  reference.Update(std::move(changes));
}

void AlertsManager::HandleUpdatedTasks() {
  if (GameStaticData::InBattle()) return;
  auto& manager = customer.Get<TasksManager>();
  bool hasFinished = false;
  std::vector<int> shown;
  for (const auto& [id, tasks] : std::exchange(updatedTasks, {})) {
    for (const UpdatedTask& task : tasks) {
      if (task.IsAchievement() &&
          (task.IsNews() || std::ranges::count(manager.starredAchievements, task.code)))
        TasksManager::CreateAndShowTaskNotification(task);
      hasFinished |= task.IsNews();
    }
    shownTasks.insert(id);
    shown.push_back(id);
  }
  if (hasFinished) manager.LookForRewards();
  Remove(shown);
}
