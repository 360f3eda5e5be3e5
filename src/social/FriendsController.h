#pragma once
#include "engine/ui/ListView.h"
#include "social/RWFriend.h"
#include "ui/navigation/TabBarController.h"

class LoadedList;
class SearchContainerController;

// The player's friends, the requests that wait for an answer, and the search for other players.
class FriendsController : public Component, public ListSource, public TabBarDelegate {
 public:
  void Reload();
  void TabBarButtonPressed(int tab) override;

  // What the rows offer.
  void AddFriend(const RWFriend& other);            // asks, or accepts
  void DeclineFriendInvite(const RWFriend& other);  // refuses a request, or takes back one's own

  int GetNumberOfCells(ListView&) override { return static_cast<int>(shown.size()); }
  float GetCellViewSize(ListView&, int) override { return 180; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  enum Tab { Friends, Requests };

  Ref<LoadedList> list;
  Ref<SearchContainerController> search;
  Ref<TabBarControllerV2> tabBar;
  std::vector<RWFriend> friends;      // requests among them
  std::vector<RWFriend> suggestions;  // for the text that is searched
  std::vector<RWFriend> shown;
  std::string searchText;
  int selectedTabIndex = Friends;

  void SearchFor(const std::string& text);
  void ShowList();
};
