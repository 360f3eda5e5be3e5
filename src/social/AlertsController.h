#pragma once
#include "engine/ui/ListView.h"
#include "social/alerts/RWAlert.h"
#include "ui/navigation/TabBarController.h"

class EmptyStateHelper;
class FiltersContainerPanel;
class SearchContainerController;

// What other players did: new alerts, each with its answer, and those already read, as the inbox has them.
class AlertsController : public Component, public ListSource, public TabBarDelegate {
 public:
  // What the rows offer.
  void Accept(const RWAlert& request);
  void Decline(const RWAlert& request);
  void ViewTrade(const RWAlert& alert);
  void MoveAlertToReadList(int id);

  void TabBarButtonPressed(int tab) override;
  int GetNumberOfCells(ListView&) override { return static_cast<int>(displayAlertsList.size()); }
  float GetCellViewSize(ListView&, int) override { return 196; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;

 private:
  enum Tab { New, Read };

  Ref<ListView> scroller;
  Ref<EmptyStateHelper> emptyState;
  Ref<SearchContainerController> search;
  Ref<TabBarController> tabBar;
  Ref<FiltersContainerPanel> filtersContainerPanel;
  Ref<Object> readAllButton, clearAllButton, socialLinks, waiting;
  std::vector<RWAlert> alerts;             // of the tab, the newest first
  std::vector<RWAlert> displayAlertsList;  // that filters and search let through
  std::vector<int> filters;                // places in the list of kinds
  int selectedTabIndex = New;
  bool hasNews = false;  // that isn't on show yet

  std::vector<RWAlert> AlertsOfTab() const;
  void InboxChanged();
  void ShowAlerts();
  void ChooseFilters();
  void FilterAlerts(const std::vector<int>& chosen);
  void MarkAllAlertsAsRead();
  void ClearAllAlerts();
  void ShowSocialLinks();
};
