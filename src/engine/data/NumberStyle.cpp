#include "engine/data/NumberStyle.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace {
// At this space no line breaks.
#define SPACE "\u00A0"
constexpr std::pair<std::string_view, NumberStyle> styles[] = {
    {"en", {'.', ",", "%"}}, {"pt", {',', ".", "%"}},         {"es", {',', ".", SPACE "%"}},
    {"it", {',', ".", "%"}}, {"fr", {',', SPACE, SPACE "%"}}, {"de", {',', ".", SPACE "%"}}};
#undef SPACE
}  // namespace

const NumberStyle& NumberStyle::Of(std::string_view locale) {
  const auto* known =
      std::ranges::find(styles, locale.substr(0, 2), &std::pair<std::string_view, NumberStyle>::first);
  return (known == std::end(styles) ? styles : known)->second;
}

std::string NumberStyle::Grouped(int64_t number) const {
  std::string text = std::to_string(number);
  const size_t first = number < 0 ? 1 : 0;
  for (size_t place = text.size(); place > first + 3;) text.insert(place -= 3, group);
  return text;
}

std::string NumberStyle::Decimal(double number, int places) const {
  std::string text = fmt::format("{:.{}f}", number, places);
  std::ranges::replace(text, '.', point);
  return text;
}

std::string NumberStyle::Percent(double percentage) const {
  std::string text = fmt::format("{:.3g}", percentage);
  std::ranges::replace(text, '.', point);
  return text + percent;
}
