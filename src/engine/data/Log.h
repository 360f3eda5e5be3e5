#pragma once
#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, const std::string& text);

template <class... Arguments>
void LogInfo(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
  WriteLog(LogLevel::Info, fmt::format(format, std::forward<Arguments>(arguments)...));
}
template <class... Arguments>
void LogWarning(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
  WriteLog(LogLevel::Warning, fmt::format(format, std::forward<Arguments>(arguments)...));
}
template <class... Arguments>
void LogError(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
  WriteLog(LogLevel::Error, fmt::format(format, std::forward<Arguments>(arguments)...));
}

// Runs a part of the game whose failure must not stop the rest: it is logged under this name.
template <class Part>
void Guarded(std::string_view name, Part&& part) {
  try {
    part();
  } catch (const std::exception& error) {
    LogError("{} failed: {}", name, error.what());
  }
}

// Errors logged since the start. A headless run fails when there are any.
int LoggedErrors();

// Hears all that is logged, on the thread that logs it, for as long as it lives. It may log itself.
class LogListener {
 public:
  using Function = std::function<void(LogLevel level, const std::string& text)>;
  explicit LogListener(Function function);
  ~LogListener();
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;

 private:
  Function function;
  friend void WriteLog(LogLevel, const std::string&);
};
