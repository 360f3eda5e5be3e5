#include "progression/quests/QuestsViewController.h"

#include "account/CustomerManager.h"
#include "account/PrefsHelper.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/modes/GameModeController.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "onboarding/GameIntroController.h"
#include "progression/QuestsAndAchievementsSceneController.h"
#include "progression/quests/QuestsCell.h"
#include "progression/tasks/TaskRequests.h"
#include "progression/tasks/TasksManager.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/lists/LoadedList.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<QuestsViewController> registered;

constexpr float headerHeight = 72, rowHeight = 236, warningHeight = 150;
constexpr const char* claimNow = "Claim now";

const char* TitleOf(TaskType type) {
  switch (type) {
    case TaskType::BEGINNER:
      return "First steps";
    case TaskType::DAILY:
      return "Daily";
    case TaskType::WEEKLY:
      return "Weekly";
    case TaskType::SEASONAL_DAILY:
      return "Season: daily";
    case TaskType::SEASONAL_WEEKLY:
      return "Season: weekly";
    default:
      return "This season";
  }
}

bool IsOfSeasonsDays(TaskType type) {
  return type == TaskType::SEASONAL_DAILY || type == TaskType::SEASONAL_WEEKLY;
}

TasksManager& Tasks() { return Customer::Instance()->Get<TasksManager>(); }

// Where a quest is done. Some first steps have a screen of their own.
std::string SceneOf(const TQQuestDetail& quest) {
  static const std::map<std::string, std::string> scenes = {
      {FirstSteps::claimDaily, "ShopScene"},
      {FirstSteps::spinWheel, "SpinnerScene"},
      {FirstSteps::saveDeck, "DecksScene"},
      {"Fusion", "CollectionScene"},
      {"Friend", "FriendsScene"},
  };
  for (const std::string& name : {quest.code, quest.page})
    if (const auto found = scenes.find(name); found != scenes.end()) return found->second;
  return quest.page + "Scene";
}

}  // namespace

void QuestsViewController::Bind(Binder& bind) {
  bind("list", list);
  bind.Value("special", special);
}

void QuestsViewController::Start() {
  if (!Customer::Instance()) return;
  list->whenEmpty.state = special ? EmptyStateEnum::SEASON_QUESTS_COMPLETE : EmptyStateEnum::QUESTS_COMPLETE;
  list->SetSource(*this);
  Tasks().updated.Add(this, &QuestsViewController::ShowQuests);
  ShowQuests();
  list->Load<TasksQuestsRequest>([](const TQTask& answer) {
    Tasks().quests = answer;
    Tasks().updated();
    Tasks().GetTriggers();
  });
  constexpr double pause = 20;  // also between two tries, with a clock that is ahead
  Every(pause, [asked = std::optional<Answer<bool>>()]() mutable {
    if ((!asked || asked->Ready()) && Tasks().AreQuestsExpired()) asked = Tasks().GetNewQuests();
  });
}

// --- The list ---

void QuestsViewController::ShowQuests() {
  if (object().GetInParent<QuestsAndAchievementsSceneController>()->IsClaiming()) return;
  rows.clear();
  const TQTask* quests = Tasks().quests ? &*Tasks().quests : nullptr;
  if (!quests) return list->ShowRows();
  if (!special && !quests->unclaimedQuests.empty()) {
    rows.push_back({.title = claimNow});
    for (const TQQuestDetail& quest : quests->unclaimedQuests) rows.push_back({.quest = quest});
  }
  // A part that is done keeps its heading, which says when new ones come.
  const bool hasFirstSteps = !quests->Section(TaskType::BEGINNER).quests.empty();
  for (const QuestSection& section : quests->sections) {
    const bool comesAgain = section.expiration > 0 && !hasFirstSteps && !IsOfSeasonsDays(section.type);
    if (special == (section.type == TaskType::SPECIAL) && (!section.quests.empty() || comesAgain))
      AddSection(TitleOf(section.type), section);
  }
  const bool isAllDone = std::ranges::none_of(rows, [](const Row& row) { return row.quest.has_value(); });
  list->whenEmpty.headings = isAllDone ? static_cast<int>(rows.size()) : 0;
  if (!special && !isAllDone && QuestsWarningHeader::IsDue()) rows.insert(rows.begin(), Row());
  list->ShowRows();
  if (special) return;
  LeaveFirstSteps();
  if (isAllDone && !std::exchange(reportedAll, true)) TasksManager::Report(TasksManager::COMPLETE_ALL_QUESTS);
}

void QuestsViewController::AddSection(const std::string& title, const QuestSection& section) {
  rows.push_back({.title = title, .expiration = section.expiration});
  for (const TQQuestDetail& quest : section.quests)
    rows.push_back({.quest = quest, .canRefresh = section.refreshesRemaining > 0});
}

float QuestsViewController::GetCellViewSize(ListView&, int dataIndex) {
  const Row& row = rows[dataIndex];
  return row.quest ? rowHeight : row.title.empty() ? warningHeight : headerHeight;
}

CellView* QuestsViewController::GetCellView(ListView& scroller, int dataIndex, int) {
  const Row& row = rows[dataIndex];
  if (!row.quest && row.title.empty()) {
    auto& warning = scroller.TakeCell<QuestsWarningHeader>("Quests/QuestsWarningHeader");
    warning.closed = [this] { ShowQuests(); };
    return &warning;
  }
  if (!row.quest) {
    auto& header = scroller.TakeCell<QuestsHeaderCell>("Quests/QuestHeader");
    const auto next = static_cast<size_t>(dataIndex) + 1;
    header.key = row.title;
    header.SetData(row.title, row.expiration, row.title == claimNow,
                   next == rows.size() || !rows[next].quest);
    return &header;
  }
  auto& cell =
      scroller.TakeCell<QuestsCell>(row.quest->IsCompleted() ? "Quests/DoneQuestCell" : "Quests/QuestCell");
  cell.key = row.quest->code;
  cell.SetData(*this, *row.quest, row.canRefresh);
  return &cell;
}

// --- What can be done with a quest ---

void QuestsViewController::Claim(QuestsCell& cell) {
  cell.claimButton->SetInteractable(false);
  // Another tab may hide this one before the row has gone.
  object().GetInParent<QuestsAndAchievementsSceneController>()->StartRoutine(ClaimQuest(cell));
}

// The reward flies up, and the row goes.
Routine QuestsViewController::ClaimQuest(Ref<QuestsCell> cell) {
  const TQQuestDetail quest = cell->quest;
  auto* scene = object().GetInParent<QuestsAndAchievementsSceneController>();
  auto claiming = scene->claiming;
  std::optional<TaskRewards> rewards;
  {
    const LoadingView loading;
    rewards = co_await Tasks().ClaimRewards(quest.code);
  }
  if (rewards) {
    scene->Collect(*rewards, *cell->rewards);
    cell->Vanish();
    co_await Seconds(0.25);
  }
  claiming.reset();
  ShowQuests();
}

// Once the last of them is claimed, also when the game ended right after it. The account is worth keeping
// now.
void QuestsViewController::LeaveFirstSteps() {
  const TQTask& quests = *Tasks().quests;
  const bool isLeft =
      !quests.Section(TaskType::BEGINNER).quests.empty() ||
      std::ranges::count(quests.unclaimedQuests, FirstSteps::finishAll, &TQQuestDetail::code) > 0;
  if (isLeft || Customer::Instance()->prefs.getStartedComplete) return;
  TasksManager::Report(TasksManager::CLAIM_REWARD, {{"rewardType", "onboarding"}});
  PrefsHelper::SetGetStartedComplete();
  AppStaticData::Get().showCreateAccountPopup = true;
  Tasks().GetNewQuests();
}

void QuestsViewController::AskToRefresh(const TQQuestDetail& quest) { StartRoutine(Refresh(quest)); }

Routine QuestsViewController::Refresh(TQQuestDetail quest) {
  if (!co_await BasicPopupController::Ask(Localised::Of("Another quest?"),
                                          Localised::Of("“{0}” goes, and a new one comes.", quest.name),
                                          "Exchange"))
    co_return;
  const LoadingView loading;
  co_await Tasks().SendTaskRefresh(quest.code);
}

void QuestsViewController::QuestPressed(const TQQuestDetail& quest) {
  const bool isMatch = quest.page == "Casual" || quest.page == "League";
  if (isMatch && RemoteConfigVariablesManager::GetBoolVariable("useNewModeSelection") &&
      GameIntroController::TeachesFirst())
    return;
  GoTo(quest);
}

void QuestsViewController::GoTo(const TQQuestDetail& quest) {
  if (quest.page == "League") return UnlockLeaguePopupController::OpenLeagues();
  if (quest.page == "Casual") return GameModeController::Open(GameStaticData::GameType::CASUAL);
  if (quest.page == "Profile") {
    CanvasOverlay::Instance()->Open<Popup>("Profile/ProfileNicknamePopup");
    return;
  }
  if (quest.page == "Daily") return RewardsPopup::Open(RewardsPopup::Daily);
  if (quest.page == "Fusion") AppStaticData::Get().sceneSection = "FUSION";
  Scenes& scenes = World::Current().scenes;
  const std::string scene = SceneOf(quest);
  if (scenes.Exists(scene)) return scenes.Load(scene);
  if (!quest.page.empty()) HomeScreenSceneLoader::LoadHomeScreen();
}
