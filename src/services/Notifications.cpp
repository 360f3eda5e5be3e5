#include "services/Notifications.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"

namespace {

struct Kept {
  Notifications::Permission permission = Notifications::Permission::Granted;
  std::vector<DeviceNotification> scheduled;
  Json tags = Json::object();
  int64_t lastId = 0;
  template <class V>
  void Members(V&& v) {
    v("permission", permission);
    v("scheduled", scheduled);
    v("tags", tags);
    v("lastId", lastId);
  }
};

auto Find(std::vector<DeviceNotification>& list, int64_t id) {
  return std::find_if(list.begin(), list.end(),
                      [id](const auto& notification) { return notification.id == id; });
}

}  // namespace

Notifications::Notifications(const Clock& clock, std::filesystem::path file)
    : clock(clock), file(std::move(file)) {
  if (!std::filesystem::exists(this->file)) return;
  try {
    Kept kept = FromJson<Kept>(ParseJson(ReadFile(this->file)));
    if (kept.permission == Permission::Denied) permission = Permission::Denied;
    scheduled = std::move(kept.scheduled);
    if (kept.tags.is_object()) tags = std::move(kept.tags);
    lastId = kept.lastId;
  } catch (const std::exception& error) {
    LogWarning("The notifications can't be read: {}", error.what());
    SetAside(this->file);
  }
}

void Notifications::Save() {
  if (!std::exchange(changed, false)) return;
  try {
    WriteFile(file, JsonText(ToJson(Kept{permission, scheduled, tags, lastId})));
  } catch (const std::exception& error) {
    LogWarning("The notifications can't be kept: {}", error.what());
  }
}

Notifications::Permission Notifications::Ask() {
  permission = answersYes ? Permission::Granted : Permission::Denied;
  changed = true;
  return permission;
}

int64_t Notifications::Schedule(DeviceNotification notification) {
  notification.id = ++lastId;
  scheduled.push_back(std::move(notification));
  changed = true;
  return lastId;
}

void Notifications::Cancel(int64_t id) {
  if (const auto found = Find(scheduled, id); found != scheduled.end()) scheduled.erase(found);
  changed = true;
}

void Notifications::Push(DeviceNotification notification) {
  notification.time = clock.UtcNow();
  Schedule(std::move(notification));
}

void Notifications::Open(int64_t id) {
  const auto found = Find(shown, id);
  if (found == shown.end()) return;
  const DeviceNotification notification = std::move(*found);
  shown.erase(found);
  changed = true;
  opened(notification);
}

void Notifications::Clear() {
  scheduled.clear();
  shown.clear();
  changed = true;
}

void Notifications::SetTag(const std::string& name, const std::string& value) {
  tags[name] = value;
  changed = true;
}

void Notifications::RemoveTag(const std::string& name) {
  tags.erase(name);
  changed = true;
}

void Notifications::Poll() {
  constexpr size_t mostShown = 50;  // as on phones
  for (size_t i = 0; i < scheduled.size();) {
    if (scheduled[i].time > clock.UtcNow()) {
      ++i;
      continue;
    }
    const DeviceNotification notification = std::move(scheduled[i]);
    scheduled.erase(scheduled.begin() + static_cast<std::ptrdiff_t>(i));
    shown.push_back(notification);
    if (shown.size() > mostShown) shown.erase(shown.begin());
    changed = true;
    appeared(notification);
  }
  Save();
}
