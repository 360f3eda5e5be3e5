#pragma once
#include <span>

#include "progression/achievements/AchievementFilter.h"
#include "ui/navigation/BluePrintSlideViewController.h"

class AchievementsViewController;

// One thing to choose in the panel, a filter of three states or an order.
struct AchievementChoice {
  const char *label, *opposite;  // the latter while it is turned round
  AchievementFilter::Choice AchievementFilter::*filter = nullptr;
  AchievementFilter::Sort sort = AchievementFilter::Sort::None;  // without a filter

  void Press(AchievementFilter& chosen) const;
  void Clear(AchievementFilter& chosen) const;
  enum State { Off, On, Turned };
  State StateIn(const AchievementFilter& chosen) const;
  std::string Label(State state) const;
  bool IsAboutOpenOnes() const {  // not offered where only finished ones are shown
    return filter == &AchievementFilter::completed || sort == AchievementFilter::Sort::NearestCompletion;
  }
  static std::span<const AchievementChoice> All();
};

// The panel in which the player filters and sorts the achievements. Every choice shows at once.
class AchievementsFilterViewController : public BluePrintSlideViewController {
 public:
  static void Open(AchievementsViewController& screen);

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<AchievementsViewController> screen;
  Ref<Object> filters, categories, orders, clearAllButton;

  void Setup();
  void AddOption(Object& list, const std::string& label, bool on, const std::string& mark,
                 std::function<void()> press);
  void Changed();
};
