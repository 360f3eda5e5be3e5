#pragma once
#include <string>
#include <vector>

// Looks at the present screen for what a player would stumble over.
class ScreenAudit {
 public:
  // One line each: a text that doesn't fit its box or the screen, a control that a finger of 88 units finds
  // too small, or something that keeps the finger from a control and does nothing itself. The time of day
  // makes no difference: what it changes, each TimedText, is looked at with seconds left, and minutes, hours
  // and days.
  static std::vector<std::string> Faults();
  static std::vector<std::string> CutTexts();  // the first kind alone
};
