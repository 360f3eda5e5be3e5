#include "social/FriendsController.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "services/Services.h"
#include "social/FriendRequests.h"
#include "social/FriendsCell.h"
#include "ui/lists/LoadedList.h"
#include "ui/widgets/SearchContainerController.h"

namespace {
Registered<FriendsController> registered;
}

void FriendsController::Bind(Binder& bind) { bind("list", list)("search", search)("tabBar", tabBar); }

void FriendsController::Start() {
  search->object().Find("filterButton")->SetActive(false);
  search->searched.Add(this, &FriendsController::SearchFor);
  list->SetSource(*this);
  list->Load<FriendsRequest>([this](const std::vector<RWFriend>& answer) {
    friends = answer;
    std::ranges::stable_sort(friends, std::greater(), &RWFriend::lastLogin);
    ShowList();
  });
  list->scroller->cellViewVisibilityChanged.Add(
      this, [](CellView& cell) { static_cast<FriendsCell&>(cell).Follow(cell.active); });
  // Alerts tell of requests and answers as they come; the first are there at once.
  Services::Current()
      .database.Reference("alert/" + Customer::Instance()->custId)
      .On(DataEvent::Value, this, [this](const DataSnapshot&) { list->Reload(); });
  AppStaticData& app = AppStaticData::Get();
  if (std::exchange(app.friendTabindex, -1) == Requests) tabBar->ButtonTwoPressed();
  // A link to somebody who wants to be found.
  if (const std::string name = std::exchange(app.dynamicLinkMetaDataString, {}); !name.empty())
    search->searchBar->SetText(name);
}

void FriendsController::Reload() { list->Reload(); }

void FriendsController::TabBarButtonPressed(int tab) {
  selectedTabIndex = tab;
  ShowList();
}

void FriendsController::SearchFor(const std::string& text) {
  searchText = ToLower(Trimmed(text));
  suggestions.clear();
  ShowList();
  if (searchText.empty()) return;
  Send<SuggestFriendsRequest>(searchText).Then(this, [this, asked = searchText](const auto& request) {
    if (asked != searchText) return;  // the player has typed on
    for (const FriendSuggestion& found : request->answer)
      suggestions.push_back({.nickname = found.nickname,
                             .custId = std::to_string(found.custId),
                             .rank = found.rank,
                             .xp = found.xp,
                             .isSuggestedFriend = true});
    ShowList();
  });
}

void FriendsController::ShowList() {
  const auto isKnown = [this](const RWFriend& other) {
    return std::ranges::find(friends, other.custId, &RWFriend::custId) != friends.end();
  };
  shown.clear();
  for (const RWFriend& other : friends) {
    const bool fits = searchText.empty() ? other.mutual == (selectedTabIndex == Friends)
                                         : ToLower(other.nickname).find(searchText) != std::string::npos;
    if (fits) shown.push_back(other);
  }
  std::ranges::remove_copy_if(suggestions, std::back_inserter(shown), isKnown);
  tabBar->object().SetActive(searchText.empty());  // a search finds everybody
  if (!searchText.empty()) {
    list->whenEmpty = {.state = EmptyStateEnum::FRIENDS_SEARCH};
  } else if (selectedTabIndex == Requests) {
    list->whenEmpty = {.state = EmptyStateEnum::FRIENDS_SENT};
  } else {
    list->whenEmpty = {EmptyStateEnum::FRIENDS, "Find friends", [this] { search->searchBar->TakeFocus(); }};
  }
  // What says that nobody was found stands above the keyboard.
  constexpr float keyboard = 640;
  const bool nobody = !searchText.empty() && shown.empty();
  list->object().rect.SetOffsets({0, nobody ? keyboard : 0}, {0, searchText.empty() ? -136.0f : 0});
  list->ShowRows();
}

CellView* FriendsController::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<FriendsCell>("Friends/FriendsCell");
  cell.SetData(*this, shown[static_cast<size_t>(dataIndex)]);
  return &cell;
}

void FriendsController::AddFriend(const RWFriend& other) {
  Send<AddFriendRequest>(other.custId, other.nickname).Then(this, [this](const auto&) { list->Reload(); });
}

void FriendsController::DeclineFriendInvite(const RWFriend& other) {
  const auto done = [this](const auto&) { list->Reload(); };
  if (other.direction) {
    Send<RejectFriendRequest>(other.custId).Then(this, done);
  } else {
    Send<RemoveFriendRequest>(other.custId).Then(this, done);
  }
}
