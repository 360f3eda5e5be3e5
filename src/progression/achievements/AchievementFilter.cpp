#include "progression/achievements/AchievementFilter.h"

#include "engine/data/Unicode.h"

namespace {

bool Fits(AchievementFilter::Choice choice, bool is) {
  return choice == AchievementFilter::Either || is == (choice == AchievementFilter::Only);
}

bool Contains(const std::vector<std::string>& texts, const std::string& text) {
  return std::ranges::find(texts, text) != texts.end();
}

}  // namespace

void AchievementFilter::Press(Sort pressed) {
  if (sort != pressed) {
    sort = pressed;
    turned = false;
  } else if (std::exchange(turned, true)) {
    sort = Sort::None;
  }
}

int AchievementFilter::Count() const {
  return (starred != Either) + (completed != Either) + (inProgress != Either) + !categories.empty();
}

AchievementFilter::Achievements AchievementFilter::Apply(const Achievements& all,
                                                         const std::vector<std::string>& starredCodes) const {
  Achievements shown;
  std::ranges::copy_if(all, std::back_inserter(shown), [&](const TQAchievementTask& one) {
    return Fits(starred, Contains(starredCodes, one.code)) && Fits(completed, one.completed_at != 0) &&
           Fits(inProgress, one.progress > 0 && !one.IsCompleted()) &&
           (inProgress != Without || one.completed_at == 0) &&
           (categories.empty() || Contains(categories, one.category));
  });
  Order(shown);
  return shown;
}

// The dates are those of finished ones alone; what nobody has begun is nowhere near its end.
void AchievementFilter::Order(Achievements& shown) const {
  const auto sortBy = [&](auto before) {
    std::ranges::stable_sort(
        shown, [&](const auto& a, const auto& b) { return turned ? before(b, a) : before(a, b); });
  };
  const auto left = [](const TQAchievementTask& one) { return one.threshold - one.progress; };
  switch (sort) {
    case Sort::None:
      break;
    case Sort::Name:
      sortBy([&](const auto& a, const auto& b) { return CompareInLanguage(a.name, b.name) < 0; });
      break;
    case Sort::DateCompleted:
      std::erase_if(shown, [](const TQAchievementTask& one) { return one.completed_at == 0; });
      sortBy([](const auto& a, const auto& b) { return a.completed_at > b.completed_at; });
      break;
    case Sort::NearestCompletion:
      sortBy([&](const auto& a, const auto& b) { return left(a) < left(b); });
      std::ranges::stable_partition(shown, [](const TQAchievementTask& one) { return one.progress > 0; });
  }
}

AchievementFilter::Achievements AchievementFilter::Search(const Achievements& all, const std::string& text) {
  const std::string part = SearchKey(Trimmed(text));
  Achievements found;
  std::ranges::copy_if(all, std::back_inserter(found), [&](const TQAchievementTask& one) {
    return SearchKey(one.name).find(part) != std::string::npos;
  });
  return found;
}
