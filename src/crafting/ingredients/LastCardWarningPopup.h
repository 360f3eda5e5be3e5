#pragma once
#include <string>
#include <vector>

#include "engine/core/Answer.h"

// Asks before the last copies of cards are used up.
struct LastCardWarningPopup {
  // The text names the cards in its first place, and ends with the question in its second.
  static Answer<bool> Ask(const std::string& text, const std::vector<int>& cards);
};
