#include "engine/data/Log.h"

#include <spdlog/spdlog.h>

#include <atomic>
#include <mutex>

namespace {
std::atomic<int> errors = 0;
std::mutex hookLock;
std::function<void(LogLevel, const std::string&)> hook;
}  // namespace

void LogLine(LogLevel level, const std::string& text) {
  if (level == LogLevel::Error) ++errors;
  spdlog::log(level == LogLevel::Error     ? spdlog::level::err
              : level == LogLevel::Warning ? spdlog::level::warn
                                           : spdlog::level::info,
              "{}", text);
  const std::lock_guard lock(hookLock);
  if (hook) hook(level, text);
}

int LoggedErrors() { return errors; }

void SetLogHook(std::function<void(LogLevel, const std::string&)> newHook) {
  const std::lock_guard lock(hookLock);
  hook = std::move(newHook);
}
