#include "app/PublicVariables.h"

#include <charconv>

int CompareVersions(const std::string& a, const std::string& b) {
  const auto next = [](const std::string& text, size_t& place) {
    int number = 0;
    const char* start = text.data() + std::min(place, text.size());
    const char* end = std::from_chars(start, text.data() + text.size(), number).ptr;
    place = static_cast<size_t>(end - text.data()) + 1;
    return number;
  };
  for (size_t i = 0, j = 0; i < a.size() || j < b.size();) {
    const int left = next(a, i), right = next(b, j);
    if (left != right) return left < right ? -1 : 1;
  }
  return 0;
}
