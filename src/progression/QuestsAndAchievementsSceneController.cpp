#include "progression/QuestsAndAchievementsSceneController.h"

#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "progression/season/BattlePass.h"
#include "progression/tasks/TasksManager.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ItemDisplayerV2.h"
#include "ui/navigation/GenericNavBarController.h"

namespace {

Registered<QuestsAndAchievementsSceneController> registered;

constexpr const char* titles[] = {"Quests", "Special quests", "Achievements", "Achievement rewards"};

}  // namespace

void QuestsAndAchievementsSceneController::Bind(Binder& bind) {
  bind("navBar", navBar)("bottomTabBar", bottomTabBar)("view", views);
  bind("questCounters", questCounters)("generators", generators);
  counters = object().Get<CurrencyContainerController>();
}

void QuestsAndAchievementsSceneController::Start() {
  Customer* player = Customer::Instance();
  if (!player) return;
  player->Get<TasksManager>().updated.Add(this, &QuestsAndAchievementsSceneController::ShowBadges);
  CollectingEffectController::collectingEffectDelegate.Add(this,
                                                           &QuestsAndAchievementsSceneController::Arrived);
  counters->followsBalances = [this] { return AllSeen(); };
  const auto moveOn = [this] {
    if (AllSeen()) ShowProgress(0.6);
  };
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, moveOn);
  player->currencyUpdated.Add(this, moveOn);
  ShowBadges();
  ShowProgress(0);
  if (const int asked = std::exchange(AppStaticData::Get().sceneTab, -1); asked >= 0)
    bottomTabBar->ButtonPressedForIndex(asked);
}

void QuestsAndAchievementsSceneController::BottomTabBarButtonPressed(int tab) {
  for (size_t i = 0; i < views.size(); ++i) views[i]->SetActive(i == static_cast<size_t>(tab));
  navBar->SetTitle(titles[tab]);
  for (const auto& counter : questCounters) counter->SetActive(tab < 2);
}

void QuestsAndAchievementsSceneController::ShowBadges() {
  const auto& tasks = Customer::Instance()->Get<TasksManager>();
  bottomTabBar->SetBadge(0, tasks.GetCountOfUnclaimedQuests());
  bottomTabBar->SetBadge(3, tasks.GetCountOfUnclaimedAchievementRewards());
}

void QuestsAndAchievementsSceneController::ShowProgress(double seconds) {
  counters->Counter(Currency::experience).SetQuantity(Customer::Instance()->custProfile.xp);
  FollowCounters(seconds);
}

void QuestsAndAchievementsSceneController::FollowCounters(double seconds) {
  const int64_t xp = counters->Counter(Currency::experience).Quantity();
  const int64_t points = counters->Counter(Currency::seasonPoints).Quantity();
  counters->ShowProgress(Currency::experience, XPLevelRanksHelper::ProgressAt(xp), seconds);
  counters->ShowProgress(Currency::seasonPoints, Customer::Instance()->Get<TQBattlePass>().ProgressAt(points),
                         seconds);
}

// --- Rewards ---

void QuestsAndAchievementsSceneController::Collect(const TaskRewards& rewards, const Object& from) {
  auto all = rewards.currency;
  all[Currency::experience] = rewards.xp;
  counters->collectingEffectParent->rect.SetPosition(from.rect.Position());
  double delay = 0;
  for (const auto& [currency, amount] : all) {
    if (!counters->Collect(currency, amount, delay)) continue;
    ++flights;
    if (Currency::Find(currency)->counter == generators->name) generators->SetActive(true);
    delay += 0.25;
  }
}

// The backend knows the balances; what has flown in was for the eye.
void QuestsAndAchievementsSceneController::Arrived() {
  if (flights == 0) return;
  --flights;
  FollowCounters(0.6);  // more may be on its way
  if (AllSeen()) CustomerManager::Instance()->UpdateCustomerCurrency();
}
