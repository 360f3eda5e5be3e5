#pragma once
#include <filesystem>
#include <fstream>
#include <mutex>
#include <string>
#include <vector>

#include "engine/data/Json.h"

class Clock;

// Analytics, attribution and crash reports all end up in one local file, one JSON object a line:
// {"time": ..., "service": "analytics", "user": "1001", "name": "log_out", "parameters": {...}}
class Analytics {
 public:
  enum class Service { Analytics, Attribution, Engine, Crashes };

  Analytics(const Clock& clock, std::filesystem::path file);

  // Never fails towards the caller.
  void Send(Service service, const std::string& name, const Json& parameters = Json::object());
  // From any thread; sent with the next `Poll`.
  void ReportError(const std::string& message);
  void Poll();
  void SetUser(std::string customerId) { user = std::move(customerId); }

  // What was sent, oldest first, of one name or all.
  std::vector<Json> Sent(const std::string& name = {}) const;

 private:
  const Clock& clock;
  const std::filesystem::path file;
  std::ofstream stream;
  std::string user;
  std::mutex reporting;
  std::vector<std::string> errors;
};
