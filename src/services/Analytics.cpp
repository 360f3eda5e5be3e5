#include "services/Analytics.h"

#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Records.h"

Analytics::Analytics(const Clock& clock, std::filesystem::path given) : clock(clock), file(std::move(given)) {
  constexpr uintmax_t largest = 4 << 20;
  std::error_code missing;
  if (const auto size = std::filesystem::file_size(file, missing); !missing && size > largest)
    std::filesystem::rename(file, file.string() + ".old", missing);
}

void Analytics::Send(Service service, const std::string& name, const Json& parameters) {
  static constexpr const char* names[] = {"analytics", "attribution", "engine", "crashes"};
  if (!stream.is_open()) stream.open(file, std::ios::app);
  stream << JsonText({{"time", clock.UtcNow()},
                      {"service", names[static_cast<int>(service)]},
                      {"user", user},
                      {"name", name},
                      {"parameters", parameters}})
         << std::endl;
}

void Analytics::ReportError(const std::string& message) {
  const std::lock_guard lock(reporting);
  errors.push_back(message);
}

void Analytics::Poll() {
  std::vector<std::string> reported;
  {
    const std::lock_guard lock(reporting);
    reported.swap(errors);
  }
  for (const std::string& message : reported) Send(Service::Crashes, message);
}

std::vector<Json> Analytics::Sent(const std::string& name) const {
  std::vector<Json> events;
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    auto event = TryParseJson(line);
    if (event && (name.empty() || ValueOr(*event, "name", "") == name)) events.push_back(std::move(*event));
  }
  return events;
}
