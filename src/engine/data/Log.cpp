#include "engine/data/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <atomic>
#include <cstdlib>
#include <mutex>
#include <vector>

namespace {

std::atomic<int> errors = 0;

struct Listeners {
  std::recursive_mutex mutex;
  std::vector<LogListener*> list;
};
Listeners& AllListeners() {
  static auto* listeners = new Listeners;  // outlives every static that logs while it is destroyed
  return *listeners;
}

spdlog::logger& Logger() {
  // To the error stream, so that a command's own output stays clean.
  static auto* logger = [] {
    auto* made = new spdlog::logger("game", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
    made->set_pattern("%H:%M:%S.%e %^%L%$ %v");
    // A player's terminal shows only what went wrong. LOG=info shows the rest; listeners hear all of it.
    const char* wanted = std::getenv("LOG");
    made->set_level(wanted ? spdlog::level::from_str(wanted) : spdlog::level::warn);
    return made;
  }();
  return *logger;
}

}  // namespace

void WriteLog(LogLevel level, const std::string& text) {
  constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn,
                                                  spdlog::level::err};
  Logger().log(levels[static_cast<int>(level)], "{}", text);
  if (level == LogLevel::Error) ++errors;
  Listeners& listeners = AllListeners();
  const std::lock_guard lock(listeners.mutex);
  for (size_t i = 0; i < listeners.list.size(); ++i) listeners.list[i]->function(level, text);
}

int LoggedErrors() { return errors; }

LogListener::LogListener(Function function) : function(std::move(function)) {
  const std::lock_guard lock(AllListeners().mutex);
  AllListeners().list.push_back(this);
}

LogListener::~LogListener() {
  const std::lock_guard lock(AllListeners().mutex);
  std::erase(AllListeners().list, this);
}
