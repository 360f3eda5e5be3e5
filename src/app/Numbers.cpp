#include "app/Numbers.h"

#include <unicode/smpdtfmt.h>

#include <array>
#include <ctime>

#include "app/LocalisationManager.h"

namespace {
struct Marks {
  char point;
  const char* group;
  const char* date;
};
// By language index. French groups with a space at which no line breaks.
constexpr Marks marks[] = {{'.', ",", "%m/%d/%Y"}, {',', ".", "%d/%m/%Y"},      {',', ".", "%d/%m/%Y"},
                           {',', ".", "%d/%m/%Y"}, {',', "\u00A0", "%d/%m/%Y"}, {',', ".", "%d.%m.%Y"}};
const Marks& Current() { return marks[LocalisationManager::GetLanguageIndex()]; }
}  // namespace

std::string Numbers::Grouped(int64_t number) {
  std::string text = std::to_string(number);
  const size_t first = number < 0 ? 1 : 0;
  for (size_t place = text.size(); place > first + 3;) text.insert(place -= 3, Current().group);
  return text;
}

std::string Numbers::Decimal(double number, int places) {
  std::string text = fmt::format("{:.{}f}", number, places);
  if (const size_t point = text.find('.'); point != text.npos) text[point] = Current().point;
  return text;
}

std::string Numbers::DayAndMonth(int64_t epochSeconds) {
  UErrorCode problem = U_ZERO_ERROR;
  const std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createInstanceForSkeleton(
      "MMMMd", icu::Locale(LocalisationManager::Get().languageKey.c_str()), problem));
  if (U_FAILURE(problem)) return Date(epochSeconds);
  format->adoptTimeZone(icu::TimeZone::getGMT()->clone());
  icu::UnicodeString date;
  format->format(static_cast<UDate>(epochSeconds) * 1000, date);
  std::string text;
  return date.toUTF8String(text);
}

std::string Numbers::Date(int64_t epochSeconds) {
  const std::time_t moment = epochSeconds;
  std::tm local{};
  localtime_r(&moment, &local);
  std::array<char, 16> text{};
  return {text.data(), std::strftime(text.data(), text.size(), Current().date, &local)};
}
