#pragma once
#include "engine/ui/ListView.h"
#include "trading/TradeRecords.h"
#include "trading/board/CommunityController.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/navigation/TabBarController.h"

class LoadedList;
class SearchContainerController;

// The trading post, and beside it the player's own trades: offers sent, offers received, and what became of
// the earlier ones.
class TradesController : public Component,
                         public ListSource,
                         public TabBarDelegate,
                         public BottomTabBarDelegate {
 public:
  enum Tab { Sent, Received, Completed };
  enum BottomTab { Board, OwnTrades };

  void TabBarButtonPressed(int tab) override;
  void BottomTabBarButtonPressed(int tab) override;
  int GetNumberOfCells(ListView&) override { return static_cast<int>(posts.size() + shown.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override { return IsPost(dataIndex) ? 306 : 456; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<LoadedList> list;
  Ref<SearchContainerController> search;
  Ref<TabBarController> tabBar;
  Ref<BottomTabBarController> bottomTabBar;
  Ref<Object> board, ownTrades, postZoomView;
  std::vector<RWListing> trades, shown;
  std::vector<RWPitlaneMessage> posts;  // the player's own on the board, above the offers sent
  int selectedTabIndex = Received;
  static constexpr int64_t never = std::numeric_limits<int64_t>::max();
  int64_t nextEnd = never;  // of an offer in the list

  bool IsPost(int dataIndex) const { return dataIndex < std::ssize(posts); }
  bool IsListInSight() const;
  void CountNewOffers();
  void Refresh();
  void Search();
  void AwaitNextEnd();
  void ReadAlerts() const;
  void ViewTradeSummary(const RWListing& listing);
  void CreateTradeButtonPressed();
};
