#pragma once
#include <cstdint>
#include <functional>
#include <string>

// What a text says, and how that changes as time goes by:
//
//   label->SetText({seconds, [](int64_t seconds) { return std::to_string(seconds / 60) + " minutes ago"; }});
//
// A text that is shown this way is looked at in its longest form, whatever the time is: see ScreenAudit.
struct TimedText {
  using Words = std::function<std::string(int64_t seconds)>;
  static constexpr int64_t day = 86'400, week = 7 * day, year = 365 * day;

  TimedText(std::string now) : now(std::move(now)) {}  // it stays
  TimedText(int64_t seconds, Words words, int64_t longest = week)
      : now(words(seconds)), words(std::move(words)), longest(longest) {}

  std::string now;
  Words words;
  int64_t longest = 0;  // how many seconds are ever told of
};
