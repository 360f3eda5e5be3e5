#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "progression/tasks/TasksManager.h"
#include "store/packs/UnopenedPacks.h"
#include "store/rewards/RewardChannels.h"
#include "ui/images/ImageManager.h"
#include "ui/widgets/Badge.h"

namespace {

// What a new player will find at home, as it stands there: the last teaching game itself brings nothing.
class WaitsAtHome : public Component {
 public:
  void Bind(Binder& bind) override { bind("quests", quests)("rewards", rewards)("packs", packs); }
  void Start() override {
    Customer::Instance()->Get<RewardChannels>().Load();
    Every(0, 0.5, [this] { Count(); });
  }

 private:
  Ref<Object> quests, rewards, packs;

  void Count() {
    Customer& player = *Customer::Instance();
    const auto& unopened = player.Get<UnopenedPacks>();
    const auto& tasks = player.Get<TasksManager>();
    Show(*quests, tasks.GetCountOfUnclaimedQuests() + tasks.GetCountOfUnclaimedAchievementRewards());
    Show(*rewards, player.Get<RewardChannels>().ReadyCount());
    Show(*packs, unopened.picture ? static_cast<int>(unopened.waiting.size()) : 0);
    if (packs->ActiveSelf()) ImageManager::LoadImageForKey(*unopened.picture, packs->Get<Image>());
  }
  static void Show(Object& thing, int count) {
    thing.SetActive(count > 0);
    thing.Find("badge")->Get<Badge>()->Show(count);
  }
};
Registered<WaitsAtHome> registered;

}  // namespace
