#include "progression/achievements/AchievementFilter.h"

#include <gtest/gtest.h>

namespace {

using Filter = AchievementFilter;

TQAchievementTask Make(const char* name, int64_t progress, int64_t completedAt, const char* category) {
  TQAchievementTask made;
  made.code = made.name = name;
  made.progress = progress;
  made.threshold = 10;
  made.completed_at = completedAt;
  made.category = category;
  return made;
}

const std::vector<TQAchievementTask> all = {
    Make("Élan", 10, 200, "Battles"), Make("Duel", 3, 0, "Battles"),        Make("Atlas", 0, 0, "Travels"),
    Make("Compass", 3, 0, "Travels"), Make("Bearer's", 10, 100, "Travels"), Make("Crown", 9, 0, "")};

std::string Names(const std::vector<TQAchievementTask>& shown) {
  std::string names;
  for (const TQAchievementTask& one : shown) names += one.name + " ";
  return names;
}

TEST(AchievementFilterTest, ShowsWhatIsWanted) {
  struct Case {
    Filter filter;
    const char* shown;
  };
  const Case cases[] = {
      {{}, "Élan Duel Atlas Compass Bearer's Crown "},
      {{.starred = Filter::Only}, "Duel "},
      {{.starred = Filter::Without, .completed = Filter::Only}, "Élan Bearer's "},
      {{.inProgress = Filter::Only}, "Duel Compass Crown "},
      {{.inProgress = Filter::Without, .categories = {"Travels"}}, "Atlas "},
      {{.sort = Filter::Sort::Name}, "Atlas Bearer's Compass Crown Duel Élan "},
      {{.sort = Filter::Sort::NearestCompletion}, "Élan Bearer's Crown Duel Compass Atlas "},
      {{.sort = Filter::Sort::NearestCompletion, .turned = true}, "Duel Compass Crown Élan Bearer's Atlas "},
      {{.sort = Filter::Sort::DateCompleted}, "Élan Bearer's "},
      {{.sort = Filter::Sort::DateCompleted, .turned = true}, "Bearer's Élan "},
  };
  for (const Case& one : cases) EXPECT_EQ(Names(one.filter.Apply(all, {"Duel"})), one.shown);
}

TEST(AchievementFilterTest, AnOrderTurnsRoundAndGoes) {
  Filter filter;
  filter.Press(Filter::Sort::Name);
  EXPECT_FALSE(filter.turned);
  filter.Press(Filter::Sort::Name);
  EXPECT_TRUE(filter.turned);
  filter.Press(Filter::Sort::DateCompleted);
  EXPECT_FALSE(filter.turned);
  filter.Press(Filter::Sort::DateCompleted);
  filter.Press(Filter::Sort::DateCompleted);
  EXPECT_EQ(filter.sort, Filter::Sort::None);
}

TEST(AchievementFilterTest, FindsByAnySpelling) {
  EXPECT_EQ(Names(Filter::Search(all, " elAN ")), "Élan ");
  EXPECT_EQ(Names(Filter::Search(all, "rer’s")), "Bearer's ");
  EXPECT_EQ(Names(Filter::Search(all, "nothing")), "");
}

}  // namespace
