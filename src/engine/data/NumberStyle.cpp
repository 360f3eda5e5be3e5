/*
 * Finds a language's way of writing numbers in a fixed table and formats by it. Numbers are first
 * written plainly, with a point and without groups, then get the language's signs.
 */
#include "engine/data/NumberStyle.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace {
// At the space U+00A0 no line breaks.
constexpr std::pair<std::string_view, NumberStyle> styles[] = {{"en", {'.', ",", "%"}},
                                                               {"pt", {',', ".", "%"}},
                                                               {"es", {',', ".", "\u00A0%"}},
                                                               {"it", {',', ".", "%"}},
                                                               {"fr", {',', "\u00A0", "\u00A0%", true}},
                                                               {"de", {',', ".", "\u00A0%"}}};
}  // namespace

const NumberStyle& NumberStyle::Of(std::string_view locale) {
  // Two letters decide, so "de_DE" finds "de". For an unknown language the first entry is taken,
  // which therefore has to stay English.
  const auto* known =
      std::ranges::find(styles, locale.substr(0, 2), &std::pair<std::string_view, NumberStyle>::first);
  return (known == std::end(styles) ? styles : known)->second;
}

std::string NumberStyle::Grouped(int64_t number) const {
  std::string text = std::to_string(number);
  const size_t first = number < 0 ? 1 : 0;
  // Works from the back, so an insertion doesn't shift the places still to come. A minus isn't
  // counted as a digit: "-123456" becomes "-123,456", not "-,123,456".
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
