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
  search->searched.Add(this, [this](const std::string&) {
    SearchFriends();
    list->scroller->JumpToDataIndex(0);
  });
  list->SetSource(*this);
  world().scenes.activeChanged.Add(this, [this](const std::string&, const std::string& to) {
    if (to == world().scenes.SceneOf(object())) StartRoutine(LoadData());  // with new friends
  });
  StartRoutine(LoadData());
}

Routine TradeSelectFriend::LoadData() {
  if (!want.empty()) {
    const auto request = co_await Send<FriendCardModelRequest>(want.front());
    if (request->succeeded) owners = request->answer;
  }
  list->Load<FriendsRequest>([this](const auto&) { ListFriends(); });
  ListFriends();  // those known from before don't wait for the answer
}

void TradeSelectFriend::ListFriends() {
  const auto place = [this](const RWFriend& other) {
    return std::ranges::find(*owners, other.custId, [](int64_t id) { return std::to_string(id); }) -
           owners->begin();
  };
  unfilteredMutualFriends = Customer::Instance()->Get<KnownFriends>().players;
  const auto& blocked = Customer::Instance()->Get<BlockedUsers>();
  std::erase_if(unfilteredMutualFriends, [&](const RWFriend& other) {
    return !other.mutual || blocked.Holds(other.custId) || (owners && place(other) == std::ssize(*owners));
  });
  if (owners) {
    std::ranges::stable_sort(unfilteredMutualFriends, {}, place);
  } else {
    std::ranges::stable_sort(unfilteredMutualFriends, std::greater(), [this](const RWFriend& other) {
      return seen.try_emplace(other.custId, other.lastLogin).first->second;
    });
  }
  SearchFriends();
}

void TradeSelectFriend::SearchFriends() {
  if (!search->searchBar->GetText().empty()) {
    list->whenEmpty = {EmptyStateEnum::FRIENDS_SEARCH};
  } else if (!owners) {
    list->whenEmpty = {EmptyStateEnum::TRADE_FRIEND_SELECT, "Find players", [this] {
                         AppStaticData::Get().sceneTab = 3;  // which has the same name
                         world().scenes.Load("FriendsScene", SceneMode::Add);
                       }};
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
  // Not before the trade is there: what waits on the screen below would come back, and lie over it.
  world().scenes.loaded.Add(this, [this](const std::string&, SceneMode) { CloseScene(); });
}

void TradeSelectFriend::CloseScene() { world().scenes.Unload(world().scenes.SceneOf(object())); }
