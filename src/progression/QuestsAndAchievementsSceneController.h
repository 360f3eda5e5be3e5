#pragma once
#include "progression/tasks/TaskRecords.h"
#include "ui/navigation/BottomTabBarController.h"

class CurrencyContainerController;
class GenericNavBarController;

// What there is to do and what it has brought: quests, achievements and their rewards, one tab each. Whatever
// is claimed flies into the counters at the top.
class QuestsAndAchievementsSceneController : public Component, public BottomTabBarDelegate {
 public:
  void Collect(const TaskRewards& rewards, const Object& from);
  // Whoever claims holds this until the rewards fly. Meanwhile rows and counters stay, though the player's
  // record may already have changed.
  const std::shared_ptr<int> claiming = std::make_shared<int>();
  bool IsClaiming() const { return claiming.use_count() > 1; }

  void BottomTabBarButtonPressed(int tab) override;
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<CurrencyContainerController> counters;
  Ref<GenericNavBarController> navBar;
  Ref<BottomTabBarController> bottomTabBar;
  std::vector<Ref<Object>> views, questCounters;
  Ref<Object> generators;  // their counter comes with the first of them
  int flights = 0;         // kinds of things that are still on their way

  bool AllSeen() const { return flights == 0 && !IsClaiming(); }
  void ShowBadges();
  void ShowProgress(double seconds);    // as the player has it
  void FollowCounters(double seconds);  // as far as it has flown in
  void Arrived();
};
