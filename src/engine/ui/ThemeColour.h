#pragma once
#include <algorithm>
#include <string_view>

#include "build/generated/ThemeValues.h"  // the names that theme.xml gives

// A colour of the theme by its name. One that the theme lacks doesn't compile:
//
//   Theme::Get().ColorOf("accent");
//   Theme::Get().ColorOf(isWrong ? ThemeColour("danger") : "good");
struct ThemeColour {
  std::string_view name;  // empty: none

  consteval ThemeColour(std::nullptr_t = nullptr) {}
  consteval ThemeColour(const char* text) : name(text) {
    if (std::ranges::find(themeValues, name) == std::end(themeValues)) throw "theme.xml has no such value";
  }
  explicit constexpr operator bool() const { return !name.empty(); }
};
