#include "social/FriendsController.h"

#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/InBackground.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "services/Services.h"
#include "social/FriendsCell.h"
#include "social/friends/FriendRequests.h"
#include "social/friends/OnlineStatusLabel.h"
#include "social/referrals/ReferFriendCell.h"
#include "trading/board/CommunityController.h"
#include "ui/lists/LoadedList.h"
#include "ui/overlay/LoadingView.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

Registered<FriendsController> registered;

// Requests among them. Other screens know them, too.
std::vector<RWFriend>& Known() { return Customer::Instance()->Get<KnownFriends>().players; }

const RWFriend* Find(const std::vector<RWFriend>& players, const std::string& custId) {
  const auto found = std::ranges::find(players, custId, &RWFriend::custId);
  return found == players.end() ? nullptr : &*found;
}

// It begins where the code of whoever has brought the player is worth a pack.
bool IsNewcomersFirstVisit() {
  const CustomerManager& manager = *CustomerManager::Instance();
  if (manager.IsGuest() || !manager.MayEnterReferralCode()) return false;
  Preferences& device = Services::Current().preferences;
  const std::string key = Customer::Instance()->custId + "_is_new_user";
  const bool isFirst = device.GetInt(key, 1) == 1;
  device.SetInt(key, 0);
  return isFirst;
}

}  // namespace

void FriendsController::Bind(Binder& bind) {
  bind("list", list)("search", search)("tabBar", tabBar)("bottomTabsBar", bottomTabsBar);
  bind("addFriendView", addFriendView)("inviteView", inviteView)("makeFriendsPostButton",
                                                                 makeFriendsPostButton);
  bind("makeFriendsPostButtonText", makeFriendsPostButtonText);
  bind.Action("AddFriendButtonPressed", &FriendsController::AddFriendButtonPressed);
}

void FriendsController::Start() {
  search->object().Find("filterButton")->SetActive(false);
  search->searched.Add(this, &FriendsController::SearchFor);
  list->SetSource(*this);
  list->Load<FriendsRequest>([this](const auto&) {
    ShowFriends();
    if (std::exchange(knowsFriends, true)) return;
    if (!looking.Pending()) ShowWhoIsOnline();  // some have come since the last visit
    if (selectedBottomTabIndex != Lists || selectedTabIndex != Friends || !searchText.empty()) return;
    if (std::ranges::any_of(Known(), &RWFriend::mutual)) return;
    // Who has none finds some first, unless a friend's link has brought them.
    if (IsNewcomersFirstVisit()) return bottomTabsBar->ButtonPressedForIndex(Invite);
    if (CustomerManager::Instance()->GetReferrersCode().empty()) bottomTabsBar->ButtonPressedForIndex(Add);
  });
  ShowFriends();  // as they were last heard of
  list->scroller->cellViewVisibilityChanged.Add(this, [](CellView& cell) {
    if (auto* player = dynamic_cast<FriendsCell*>(&cell)) player->Follow(cell.active);
  });
  // The operator tells of requests, answers and endings as they come.
  Services::Current()
      .database.Reference("following/" + Customer::Instance()->custId)
      .On(DataEvent::Value, this, [this](const DataSnapshot&) { list->Reload(); });
  Customer::Instance()->Get<BlockedUsers>().changed.Add(this, &FriendsController::ShowList);
  Send<InBackground<BlockedUsersRequest>>();  // another device may have blocked somebody
  Board().changed.Add(this, [this](bool byPlayer) {
    if (byPlayer) seekers.clear();
    if (selectedBottomTabIndex == Posts) ShowList();
  });
  Every(1, [this] { ShowPause(); });
  OpenLinkedTab();
}

void FriendsController::ShowFriends() {
  if (places.empty()) LookWhoIsOnline();
  FriendsChanged();
}

void FriendsController::FriendsChanged() {
  Order();
  const auto asksPlayer = [](const RWFriend& other) { return other.direction && !other.mutual; };
  const auto requests = static_cast<int>(std::ranges::count_if(Known(), asksPlayer));
  tabBar->SetBadge(Requests, requests);
  bottomTabsBar->SetBadge(Lists, requests);
  ShowList();
}

// At once; the list that is asked for then knows the rest.
void FriendsController::Follow(const RWFriend& other) {
  if (const auto known = std::ranges::find(Known(), other.custId, &RWFriend::custId);
      known != Known().end()) {
    known->mutual |= known->direction;  // they had asked
  } else {
    Known().push_back({.nickname = other.nickname, .custId = other.custId});
  }
  FriendsChanged();
}

void FriendsController::Forget(const RWFriend& other) {
  std::erase_if(Known(), [&](const RWFriend& known) { return known.custId == other.custId; });
  FriendsChanged();
}

// Nobody changes places while the list is open.
void FriendsController::Order() {
  std::ranges::stable_sort(Known(), std::greater(), [this](const RWFriend& other) {
    return places.try_emplace(other.custId, online.contains(other.custId), other.lastLogin).first->second;
  });
}

// Of those seen lately; they stand first. The list waits for that, but not for long.
void FriendsController::LookWhoIsOnline() {
  constexpr double lately = 2 * 3600'000, patience = 1;
  const auto now = static_cast<double>(world().clock.UtcNow());
  for (const RWFriend& other : Known()) {
    if (!other.mutual || other.lastLogin < now - lately) continue;
    ++unknown;
    OnlineStatusLabel::PresenceOf(other.custId)
        .Read()
        .Then(this, [this, id = other.custId](const DataSnapshot& presence) {
          if (OnlineStatusLabel::StatusIn(presence) != OnlineStatus::Offline) online.insert(id);
          if (--unknown == 0 && looking.Pending()) ShowWhoIsOnline();
        });
  }
  if (unknown > 0) looking = After(patience, [this] { ShowWhoIsOnline(); });
}

void FriendsController::ShowWhoIsOnline() {
  looking.Cancel();
  places.clear();
  Order();
  ShowList();
}

void FriendsController::OpenLinkedTab() {
  AppStaticData& app = AppStaticData::Get();
  if (const int asked = std::exchange(app.sceneTab, -1); asked > Lists && asked <= Posts)
    bottomTabsBar->ButtonPressedForIndex(asked);
  if (std::exchange(app.friendTabindex, -1) == Requests) tabBar->ButtonTwoPressed();
  // A link to somebody who wants to be found.
  if (const std::string name = std::exchange(app.dynamicLinkMetaDataString, {}); !name.empty())
    search->searchBar->SetText(name);
}

void FriendsController::Reload() { list->Reload(true); }

CommunityController& FriendsController::Board() const {
  return Customer::Instance()->Get<CommunityController>();
}

void FriendsController::TabBarButtonPressed(int tab) {
  selectedTabIndex = tab;
  ShowList();
  list->scroller->JumpToDataIndex(0);
}

void FriendsController::BottomTabBarButtonPressed(int tab) {
  selectedBottomTabIndex = tab;
  seekers.clear();
  search->Clear();
  SearchFor("");
}

void FriendsController::SearchFor(const std::string& text) {
  searchText = ToLower(Trimmed(text));
  awaitsSuggestions = !searchText.empty() && selectedBottomTabIndex != Posts;
  if (!awaitsSuggestions) suggestions.clear();  // else they stay until the new ones come
  suggestionsFailed = false;
  ShowList();
  list->scroller->JumpToDataIndex(0);
  if (!awaitsSuggestions) return;
  Send<SuggestFriendsRequest>(searchText).Then(this, [this, asked = searchText](const auto& request) {
    if (asked != searchText) return;  // the player has typed on
    awaitsSuggestions = false;
    suggestionsFailed = !request->succeeded;
    suggestions.clear();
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
  const bool searches = !searchText.empty(), posts = selectedBottomTabIndex == Posts;
  const bool adds = selectedBottomTabIndex == Add && !searches, invites = selectedBottomTabIndex == Invite;
  shown.clear();
  if (posts) {
    ListPosts();
  } else {
    ListPlayers();
  }
  const bool tabs = selectedBottomTabIndex == Lists && !searches;  // a search finds everybody
  tabBar->object().SetActive(tabs);
  addFriendView->SetActive(adds);
  inviteView->SetActive(invites);
  search->object().SetActive(!invites);
  list->object().SetActive(!adds && !invites);
  makeFriendsPostButton->object().SetActive(posts);
  ShowPause();
  if (searches) {
    list->whenEmpty = {.state = EmptyStateEnum::FRIENDS_SEARCH, .waits = awaitsSuggestions};
    if (suggestionsFailed)
      list->whenEmpty = {EmptyStateEnum::NOT_LOADED, "Try again", [this] { SearchFor(searchText); }};
  } else if (posts) {
    list->whenEmpty = {.state = EmptyStateEnum::FRIENDS_WANTED, .waits = !Board().initialDataLoaded};
  } else if (selectedTabIndex == Requests) {
    list->whenEmpty = {.state = EmptyStateEnum::FRIENDS_SENT};
  } else if (selectedTabIndex == Blocked) {
    list->whenEmpty = {.state = EmptyStateEnum::BLOCKED,
                       .waits = !Customer::Instance()->Get<BlockedUsers>().known};
  } else {
    list->whenEmpty = {EmptyStateEnum::FRIENDS, "Find friends",
                       [this] { bottomTabsBar->ButtonPressedForIndex(Add); }};
    list->whenEmpty.waits = looking.Pending();
  }
  list->object().rect.SetOffsets({}, {0, tabs ? -136.0f : 0});
  list->ShowRows();
}

void FriendsController::ListPlayers() {
  const auto fits = [this](const std::string& nickname, Tab tab) {
    if (!searchText.empty()) return search->Fits(nickname);
    return selectedTabIndex == tab && (tab != Friends || !looking.Pending());
  };
  const auto& blocked = Customer::Instance()->Get<BlockedUsers>();
  for (const RWFriend& other : Known())
    if (!blocked.Holds(other.custId) && fits(other.nickname, other.mutual ? Friends : Requests))
      shown.push_back(other);
  for (const TQBlockedUser& user : blocked.users)
    if (fits(user.nickname, Blocked))
      shown.push_back({.nickname = user.nickname, .custId = std::to_string(user.blocked), .isBlocked = true});
  std::ranges::remove_copy_if(suggestions, std::back_inserter(shown), [&](const RWFriend& other) {
    return blocked.Holds(other.custId) || Find(Known(), other.custId);
  });
}

// Each player once, however often they post. Nothing moves under a finger: who comes later joins the end.
void FriendsController::ListPosts() {
  for (const RWPitlaneMessage& post : Board().Posts(RWPitlaneMessage::LookForFriends))
    if (!Find(seekers, post.custId))
      seekers.push_back({.nickname = post.nickname,
                         .custId = post.custId,
                         .isSuggestedFriend = !post.IsMine(),
                         .note = "Hey! I'm looking for friends!",
                         .notedAt = post.timestamp});
  for (const RWFriend& seeker : seekers) {
    const RWFriend* known = Find(Known(), seeker.custId);
    if (search->Fits(seeker.nickname)) shown.push_back(known ? *known : seeker);
  }
}

// Who has no friends yet is shown the way to the first.
bool FriendsController::EndsWithReferral() const {
  return selectedBottomTabIndex == Lists && selectedTabIndex == Friends && searchText.empty() &&
         !shown.empty();
}

CellView* FriendsController::GetCellView(ListView& list, int dataIndex, int) {
  if (static_cast<size_t>(dataIndex) == shown.size()) {
    auto& cell = list.TakeCell<ReferFriendCell>("Referrals/ReferFriendCell");
    cell.invites = [self = Ref(*this)] {
      if (self) self->bottomTabsBar->ButtonPressedForIndex(Invite);
    };
    return &cell;
  }
  auto& cell = list.TakeCell<FriendsCell>("Friends/FriendsCell");
  const RWFriend& other = shown[static_cast<size_t>(dataIndex)];
  cell.key = other.custId;
  cell.SetData(this, other);
  return &cell;
}

void FriendsController::AddFriend(const RWFriend& other) {
  Send<AddFriendRequest>(other.custId, "")
      .Then(this, [this, other, loading = LoadingView()](const auto& request) {
        if (request->succeeded) {
          AnalyticsManager::SendGenericAnalyticsEvent("friend_request_sent");
          if (other.isSuggestedFriend)
            NotificationController::ShowPlayer(other.custId, Localised::Of("Friend Request Sent"),
                                               ShownName(other.nickname));
          Follow(other);
        }
        Reload();
      });
}

void FriendsController::DeclineFriendInvite(const RWFriend& other) {
  if (other.custId == Customer::Instance()->custId) return RemoveOwnPosts();
  const auto done = [this, other, loading = LoadingView()](const auto& request) {
    if (request->succeeded) {
      AnalyticsManager::SendGenericAnalyticsEvent(other.direction ? "friend_request_removed"
                                                                  : "friend_request_declined");
      Forget(other);
    }
    Reload();
  };
  if (other.direction) {
    Send<RejectFriendRequest>(other.custId).Then(this, done);
  } else {
    Send<RemoveFriendRequest>(other.custId).Then(this, done);
  }
}

// --- Looking for friends ---

void FriendsController::ShowPause() {
  if (selectedBottomTabIndex == Posts)
    Board().ShowPause(RWPitlaneMessage::LookForFriends, *makeFriendsPostButton, *makeFriendsPostButtonText,
                      "LOOK FOR FRIENDS");
}

void FriendsController::RemoveOwnPosts() {
  BasicPopupController::Warn(Localised::Of("REMOVE MESSAGE"), Localised::Of("Hey! I'm looking for friends!"),
                             "Remove")
      .Then(this, [this](bool removes) {
        if (!removes) return;
        for (const RWPitlaneMessage& post : Board().Posts(RWPitlaneMessage::LookForFriends))
          if (post.IsMine()) Board().RemoveMessage(post);
      });
}

void FriendsController::AddFriendButtonPressed() {
  BasicPopupController::Ask(Localised::Of("LOOK FOR FRIENDS"),
                            Localised::Of("Are you sure you want to look fo"), "POST")
      .Then(this, [this](bool posts) {
        if (posts) Board().Post(RWPitlaneMessage::LookForFriends);
      });
}
