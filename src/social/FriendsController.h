#pragma once
#include <map>
#include <set>

#include "engine/ui/ListView.h"
#include "social/friends/RWFriend.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/navigation/TabBarController.h"

class Button;
class CommunityController;
class LoadedList;
class SearchContainerController;
class Text;

// The player's friends, the requests that wait for an answer and the blocked players; the search for others
// by name, and the board of those who look for friends.
class FriendsController : public Component,
                          public ListSource,
                          public TabBarDelegate,
                          public BottomTabBarDelegate {
 public:
  void Reload();
  void TabBarButtonPressed(int tab) override;
  void BottomTabBarButtonPressed(int tab) override;

  // What the rows offer.
  void AddFriend(const RWFriend& other);            // asks, or accepts
  void DeclineFriendInvite(const RWFriend& other);  // refuses a request, or takes back one's own, or a post
  // The player has done so.
  void Follow(const RWFriend& other);
  void Forget(const RWFriend& other);

  int GetNumberOfCells(ListView&) override {
    return static_cast<int>(shown.size()) + (EndsWithReferral() ? 1 : 0);
  }
  float GetCellViewSize(ListView&, int) override { return 180; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  enum Tab { Friends, Requests, Blocked };
  enum BottomTab { Lists, Add, Invite, Posts };  // as links count them

  Ref<LoadedList> list;
  Ref<SearchContainerController> search;
  Ref<TabBarControllerV2> tabBar;
  Ref<BottomTabBarController> bottomTabsBar;
  Ref<Object> addFriendView, inviteView;
  Ref<Button> makeFriendsPostButton;
  Ref<Text> makeFriendsPostButtonText;
  std::vector<RWFriend> suggestions;  // for the text that is searched
  std::vector<RWFriend> seekers;      // those who look for friends on the board
  std::vector<RWFriend> shown;
  bool awaitsSuggestions = false, suggestionsFailed = false;
  bool knowsFriends = false;  // they have come once
  std::string searchText;
  int selectedTabIndex = Friends, selectedBottomTabIndex = Lists;

  std::set<std::string> online;
  std::map<std::string, std::pair<bool, double>> places;  // whether online, and seen last
  Timer looking;                                          // who is online; nobody is shown before
  int unknown = 0;                                        // of whom that isn't known yet

  bool EndsWithReferral() const;
  void ShowFriends();
  void FriendsChanged();
  void Order();
  void LookWhoIsOnline();
  void ShowWhoIsOnline();
  void SearchFor(const std::string& text);
  void OpenLinkedTab();
  CommunityController& Board() const;
  void ShowList();
  void ListPlayers();
  void ListPosts();
  void ShowPause();
  void AddFriendButtonPressed();
  void RemoveOwnPosts();
};
