#pragma once
#include "progression/tasks/AchievementRecords.h"

// What the player wants to see of the achievements, and in which order. Kept in the Customer, for the next
// visit.
struct AchievementFilter {
  enum Choice { Either, Only, Without };
  Choice starred = Either, completed = Either, inProgress = Either;
  std::vector<std::string> categories;  // none: all

  enum class Sort { None, Name, NearestCompletion, DateCompleted } sort = Sort::None;
  bool turned = false;  // the other way round

  // The order's next state: its own way, turned round, off.
  void Press(Sort pressed);
  static Choice Next(Choice choice) { return static_cast<Choice>((choice + 1) % 3); }

  int Count() const;  // of filters, without the order
  using Achievements = std::vector<TQAchievementTask>;
  Achievements Apply(const Achievements& all, const std::vector<std::string>& starredCodes) const;
  // By name, whatever the accents.
  static Achievements Search(const Achievements& all, const std::string& text);

 private:
  void Order(Achievements& shown) const;
};
