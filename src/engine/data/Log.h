#pragma once
#include <fmt/format.h>

#include <functional>
#include <string>

enum class LogLevel { Info, Warning, Error };

void LogLine(LogLevel level, const std::string& text);
int LoggedErrors();  // since the start of the process
void SetLogHook(std::function<void(LogLevel, const std::string&)> hook);

template <class... Arguments>
void LogInfo(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
  LogLine(LogLevel::Info, fmt::format(format, std::forward<Arguments>(arguments)...));
}
template <class... Arguments>
void LogWarning(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
  LogLine(LogLevel::Warning, fmt::format(format, std::forward<Arguments>(arguments)...));
}
template <class... Arguments>
void LogError(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
  LogLine(LogLevel::Error, fmt::format(format, std::forward<Arguments>(arguments)...));
}
