#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "progression/quests/QuestsCell.h"
#include "progression/quests/QuestsViewController.h"
#include "progression/tasks/TasksManager.h"

namespace {

// A newcomer's first steps on small rows, below a finished quest whose reward can be claimed again and again:
// ./play --scene QuestPieces
struct BeginnerQuestsViewController : QuestsViewController {
  Ref<ListView> scroller;
  Ref<CurrencyContainerController> currency;
  std::vector<TQQuestDetail> quests;

  void Bind(Binder& bind) override { bind("scroller", scroller)("currency", currency); }
  void Start() override {
    Customer* player = Customer::Instance();
    if (!player) return;
    TQQuestDetail finished;
    finished.name = "Claim me again";
    finished.img = "icon_sun";
    finished.rewards = {.currency = {{Currency::coins, 450}}, .xp = 100};
    quests = {finished};
    if (const auto& known = player->Get<TasksManager>().quests)
      std::ranges::copy(known->Section(TaskType::BEGINNER).quests, std::back_inserter(quests));
    scroller->SetSource(*this);
  }

  int GetNumberOfCells(ListView&) override { return static_cast<int>(quests.size()); }
  float GetCellViewSize(ListView& list, int dataIndex) override {
    return dataIndex == 0 ? 236 : list.object().rect.Width() / 7;
  }
  CellView* GetCellView(ListView& list, int dataIndex, int) override {
    auto& cell =
        list.TakeCell<QuestsCell>(dataIndex == 0 ? "Quests/DoneQuestCell" : "Gallery/SmallQuestCell");
    cell.SetData(*this, quests[static_cast<size_t>(dataIndex)], false);
    return &cell;
  }

  void Claim(QuestsCell& cell) override { TestClaim(cell); }
  // As a real claim looks, without asking the backend.
  void TestClaim(const QuestsCell& cell) const {
    currency->collectingEffectParent->rect.SetPosition(cell.rewards->rect.Position());
    currency->Collect(Currency::coins, 450, 0.1);
    currency->Collect(Currency::experience, 100, 1.1);
  }
};
Registered<BeginnerQuestsViewController> registered;

}  // namespace
