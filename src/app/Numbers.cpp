#include "app/Numbers.h"

#include "app/LocalisationManager.h"

namespace {
struct Marks {
  char point;
  const char* group;
};
// By language index. French groups with a space at which no line breaks.
constexpr Marks marks[] = {{'.', ","}, {',', "."}, {',', "."}, {',', "."}, {',', "\u00A0"}, {',', "."}};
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
