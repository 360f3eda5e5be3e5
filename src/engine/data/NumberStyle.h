#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// How a language writes numbers:  NumberStyle::Of("de_DE").Percent(2.5)   // 2,5 %
struct NumberStyle {
  char point;
  const char* group;
  const char* percent;
  bool zeroIsOne = false;  // "0 bouclier"

  static const NumberStyle& Of(std::string_view locale);  // as English does for one that isn't known

  bool IsOne(int64_t count) const { return count == 1 || (count == 0 && zeroIsOne); }
  std::string Grouped(int64_t number) const;             // 12,480
  std::string Decimal(double number, int places) const;  // 1.50
  std::string Percent(double percent) const;             // 2.5%, with three digits at most
};
