#pragma once
#include "engine/ui/ListView.h"
#include "trading/TradeRecords.h"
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
  int GetNumberOfCells(ListView&) override { return static_cast<int>(shown.size()); }
  float GetCellViewSize(ListView&, int) override { return 456; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<LoadedList> list;
  Ref<SearchContainerController> search;
  Ref<TabBarController> tabBar;
  Ref<BottomTabBarController> bottomTabBar;
  Ref<Object> board, ownTrades;
  std::vector<RWListing> trades, shown;
  int selectedTabIndex = Received;

  void Search();
  void ReadAlerts() const;
  void ViewTradeSummary(const RWListing& listing);
  void CreateTradeButtonPressed();
};
