#include "trading/builder/TradeSelectFriend.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/SceneVariableManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "social/friends/FriendRequests.h"
#include "trading/builder/TradeBuildingScene.h"
#include "trading/builder/TradeFriendsCell.h"
#include "ui/lists/LoadedList.h"
#include "ui/widgets/SearchContainerController.h"

namespace {
Registered<TradeSelectFriend> registered;
}

void TradeSelectFriend::Bind(Binder& bind) { bind("list", list)("search", search); }

void TradeSelectFriend::Start() {
  SceneVariableManager& before = Customer::Instance()->Get<SceneVariableManager>();
  want = std::exchange(before.CrossSceneWantCardModels, {});
  give = std::exchange(before.CrossSceneGiveCardModels, {});
  search->object().Find("filterButton")->SetActive(false);
  search->searched.Add(this, [this](const std::string&) { SearchFriends(); });
  list->SetSource(*this);
  world().scenes.activeChanged.Add(this, [this](const std::string&, const std::string& to) {
    if (to == world().scenes.SceneOf(object())) StartRoutine(LoadData());  // with new friends
  });
  StartRoutine(LoadData());
}

Routine TradeSelectFriend::LoadData() {
  if (want.empty()) {
    LoadFriends({});
    co_return;
  }
  const auto owners = co_await Send<FriendCardModelRequest>(want.front());
  if (!owners->succeeded) want.clear();  // then all friends, and no wish
  LoadFriends(owners->answer);
}

void TradeSelectFriend::LoadFriends(std::vector<int64_t> owners) {
  list->Load<FriendsRequest>([this, owners = std::move(owners)](std::vector<RWFriend> friends) {
    const auto place = [&](const RWFriend& other) {
      return std::ranges::find(owners, other.custId, [](int64_t id) { return std::to_string(id); }) -
             owners.begin();
    };
    std::erase_if(friends, [&](const RWFriend& other) {
      return !other.mutual || (!want.empty() && place(other) == std::ssize(owners));
    });
    if (want.empty()) {
      std::ranges::stable_sort(friends, std::greater(), &RWFriend::lastLogin);
    } else {
      std::ranges::stable_sort(friends, {}, place);
    }
    unfilteredMutualFriends = std::move(friends);
    SearchFriends();
  });
}

void TradeSelectFriend::SearchFriends() {
  if (!search->searchBar->GetText().empty()) {
    list->whenEmpty = {EmptyStateEnum::FRIENDS_SEARCH};
  } else if (want.empty()) {
    list->whenEmpty = {EmptyStateEnum::TRADE_FRIEND_SELECT, "Find players",
                       [this] { world().scenes.Load("FriendsScene", SceneMode::Add); }};
  } else {
    list->whenEmpty = {EmptyStateEnum::TRADE_FRIEND_SELECT_CARD, "Trading post", [this] {
                         AppStaticData::Get().sceneTab = 0;
                         world().scenes.Load("TradesScene", SceneMode::Add);
                       }};
  }
  mutualFriends = unfilteredMutualFriends;
  std::erase_if(mutualFriends, [&](const RWFriend& other) { return !search->Fits(other.nickname); });
  list->ShowRows();
}

CellView* TradeSelectFriend::GetCellView(ListView& view, int dataIndex, int) {
  auto& cell = view.TakeCell<TradeFriendsCell>("Trades/TradeFriendsCell");
  cell.SetData(*this, mutualFriends[static_cast<size_t>(dataIndex)]);
  return &cell;
}

void TradeSelectFriend::FriendSelectedForTrade(const RWFriend& other) {
  TradeBuildingScene::Open(other, want, give);
  CloseScene();
}

void TradeSelectFriend::CloseScene() { world().scenes.Unload(world().scenes.SceneOf(object())); }
