#include "social/alerts/AlertsManager.h"

#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/data/Log.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"

namespace {

// Seven days and a half, as the age is rounded to whole days.
bool IsTooOld(const RWAlert& alert) {
  constexpr int64_t longestKept = 15 * 12 * 3600'000LL;
  return World::Current().clock.UtcNow() - alert.date >= longestKept;
}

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
  const auto before = std::exchange(alerts, {});
  updatedTasks = {};
  for (const auto& [key, record] : inbox.items()) {
    try {
      Take(ReadAlert(key, record), before);
    } catch (const DataError& error) {
      LogWarning("Alert {} can't be read: {}", key, error.what());
    }
  }
  initialDataLoaded = true;
  if (AppStaticData::Get().appLoaded) HandleUpdatedTasks();
  alertsUpdated();
}

void AlertsManager::Take(const RWAlert& alert, const OrderedMap<int, RWAlert>& before) {
  if (IsTooOld(alert)) return RemoveAlert(alert.id);
  if (alert.type == RWAlert::TaskProgress) {
    if (!shownTasks.contains(alert.id))
      updatedTasks[alert.id] = FromJson<std::vector<UpdatedTask>>(ParseJson(alert.task_progress));
    return;
  }
  alerts[alert.id] = alert;
  const bool hasJustCome = initialDataLoaded && !before.contains(alert.id);
  if (hasJustCome && (alert.IsAboutTrade() || alert.type == RWAlert::ReferralUsed))
    CustomerManager::Instance()->UpdateCustomerCurrency();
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

void AlertsManager::UpdateAlertReadStatus(int id, bool read) const {
  reference.Child(std::to_string(id) + "/read").Set(read);
}

void AlertsManager::RemoveAlert(int id) const { reference.Child(std::to_string(id)).Remove(); }

void AlertsManager::HandleUpdatedTasks() {
  if (GameStaticData::InBattle()) return;
  for (const auto& [id, tasks] : std::exchange(updatedTasks, {})) {
    for (const UpdatedTask& task : tasks)
      if (task.IsAchievement() && task.IsNews()) TasksManager::CreateAndShowTaskNotification(task);
    shownTasks.insert(id);
    RemoveAlert(id);
  }
}
