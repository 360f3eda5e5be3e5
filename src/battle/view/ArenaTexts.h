#pragma once
#include <string>

struct RoundLozenge;

// What the screen says of a round's arena.
struct ArenaTexts {
  static std::string NameOf(const std::string& albumOrCollection);  // the code itself when nobody knows it
  // "Sea +10", and a line more for a featured collection. With a colour of the theme for the names.
  static std::string BonusLines(const RoundLozenge& round, const std::string& colour = "ink");
};
