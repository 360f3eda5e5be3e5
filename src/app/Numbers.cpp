#include "app/Numbers.h"

#include <unicode/smpdtfmt.h>

#include <array>
#include <ctime>

#include "app/LocalisationManager.h"
#include "engine/data/NumberStyle.h"

namespace {
const NumberStyle& Style() { return NumberStyle::Of(LocalisationManager::Get().languageKey); }
}  // namespace

bool Numbers::IsOne(int64_t count) { return Style().IsOne(count); }
std::string Numbers::Grouped(int64_t number) { return Style().Grouped(number); }
std::string Numbers::Decimal(double number, int places) { return Style().Decimal(number, places); }
std::string Numbers::Percent(double percent) { return Style().Percent(percent); }

namespace {
std::string DayOfYear(int64_t epochSeconds) {
  UErrorCode problem = U_ZERO_ERROR;
  const std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createInstanceForSkeleton(
      "MMMMd", icu::Locale(LocalisationManager::Get().languageKey.c_str()), problem));
  if (U_FAILURE(problem)) return Numbers::Date(epochSeconds);
  format->adoptTimeZone(icu::TimeZone::getGMT()->clone());
  icu::UnicodeString date;
  format->format(static_cast<UDate>(epochSeconds) * 1000, date);
  std::string text;
  return date.toUTF8String(text);
}
}  // namespace

TimedText Numbers::DayAndMonth(int64_t epochSeconds) { return {epochSeconds, DayOfYear, TimedText::year}; }

std::string Numbers::Date(int64_t epochSeconds) {
  const std::time_t moment = epochSeconds;
  std::tm local{};
  localtime_r(&moment, &local);
  const char* format = LocalisationManager::Get().languageKey == "de_DE" ? "%d.%m.%Y" : "%d/%m/%Y";
  std::array<char, 16> text{};
  return {text.data(), std::strftime(text.data(), text.size(), format, &local)};
}
