#pragma once
#include <string>

struct RoundLozenge;

// What the screen says and shows of a round's arena.
struct ArenaTexts {
  static std::string NameOf(const std::string& albumOrCollection);  // the code itself when nobody knows it
  static std::string BonusLines(const RoundLozenge& round);         // "Sea +10", and its featured collection
  static std::string CollectionLine(const RoundLozenge& round);     // empty when the round features none

  // --- Pictures; a collection has those of its album ---
  static std::string Segment(const std::string& albumOrCollection, int number);  // 1 to 6, of the bonus badge
  static std::string RoundGraphic(const std::string& albumOrCollection);         // empty for unknown codes
};
