#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Records.h"

class Clock;

struct DeviceNotification {
  int64_t id = 0;
  int64_t time = 0;  // epoch milliseconds
  std::string title;
  std::string text;
  std::string channel;
  Json data = Json::object();  // what a pushed one carries
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("time", time);
    v("title", title);
    v("text", text);
    v("channel", channel);
    v("data", data);
  }
};

// Local and pushed notifications. They are kept until they appear, and can be opened from then on for as long
// as the game runs.
class Notifications {
 public:
  enum class Permission { Granted = 1, Denied = 2 };

  Notifications(const Clock& clock, std::filesystem::path file);
  ~Notifications() { Save(); }

  Permission permission = Permission::Granted;
  bool answersYes = true;  // what the player says when asked
  Permission Ask();

  // Returns the id to cancel it with.
  int64_t Schedule(DeviceNotification notification);
  void Cancel(int64_t id);
  void Push(DeviceNotification notification);  // as if sent by the operator
  void Open(int64_t id);
  void Clear();  // all that are due and all that are shown

  // What the push service knows this device by.
  void SetTag(const std::string& name, const std::string& value);
  void RemoveTag(const std::string& name);
  const Json& Tags() const { return tags; }

  const std::vector<DeviceNotification>& Scheduled() const { return scheduled; }
  const std::vector<DeviceNotification>& Shown() const { return shown; }

  Event<DeviceNotification> appeared;
  Event<DeviceNotification> opened;

  void Poll();
  void Save();

 private:
  const Clock& clock;
  const std::filesystem::path file;
  std::vector<DeviceNotification> scheduled, shown;
  Json tags = Json::object();
  int64_t lastId = 0;
  bool changed = false;
};
