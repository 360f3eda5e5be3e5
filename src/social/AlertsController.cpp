#include "social/AlertsController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/filters/FilterPopup.h"
#include "cards/filters/FiltersContainerPanel.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "services/Services.h"
#include "social/AlertsCell.h"
#include "social/alerts/AlertsManager.h"
#include "social/friends/FriendRequests.h"
#include "social/referrals/ReferralRewardPopup.h"
#include "trading/summary/TradeSummaryView.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"
#include "ui/widgets/EmptyStateHelper.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

Registered<AlertsController> registered;

constexpr struct {
  int type;
  const char* label;
} kinds[] = {
    {RWAlert::TradeOffered, "Trade Received"},  {RWAlert::TradeAccepted, "COMPLETED TRADES"},
    {RWAlert::TradeCountered, "TRADE OFFERS"},  {RWAlert::TradeRejected, "Rejected Trades"},
    {RWAlert::FriendRequest, "FRIEND REQUEST"}, {RWAlert::FriendAccepted, "FRIEND ACCEPTED"},
};

AlertsManager& Inbox() { return Customer::Instance()->Get<AlertsManager>(); }

std::vector<int> IdsOf(const std::vector<RWAlert>& alerts) {
  std::vector<int> ids;
  for (const RWAlert& alert : alerts) ids.push_back(alert.id);
  return ids;
}

}  // namespace

void AlertsController::Bind(Binder& bind) {
  bind("scroller", scroller)("emptyState", emptyState)("search", search)("tabBar", tabBar);
  bind("filtersContainerPanel", filtersContainerPanel)("socialLinks", socialLinks);
  bind("readAllButton", readAllButton)("clearAllButton", clearAllButton)("waiting", waiting);
  bind.Action("MarkAllAlertsAsRead", &AlertsController::MarkAllAlertsAsRead);
  bind.Action("ClearAllAlerts", &AlertsController::ClearAllAlerts);
}

void AlertsController::Start() {
  if (!Customer::Instance()) return world().scenes.Load("AppLaunchScene");
  Inbox().alertsUpdated.Add(this, &AlertsController::InboxChanged);
  search->searched.Add(this, [this](const std::string&) {
    ShowAlerts();
    scroller->JumpToDataIndex(0);
  });
  search->GetCountOfFilters = [this] { return static_cast<int>(filters.size()); };
  search->filterPressed.Add(this, &AlertsController::ChooseFilters);
  filtersContainerPanel->clearAll = [this] { FilterAlerts({}); };
  filtersContainerPanel->ClearAllTabs();
  scroller->SetSource(*this);
  ShowSocialLinks();
  tabBar->ButtonPressedForIndex(New);
}

// --- What is shown ---

void AlertsController::TabBarButtonPressed(int tab) {
  selectedTabIndex = tab;
  ShowAlerts();
  scroller->JumpToDataIndex(0);
}

std::vector<RWAlert> AlertsController::AlertsOfTab() const {
  std::vector<RWAlert> found;
  for (const auto& [id, alert] : Inbox().alerts)
    if (AlertsCell::LayoutFor(alert.type) && alert.read == (selectedTabIndex == Read)) found.push_back(alert);
  std::ranges::stable_sort(found, std::greater(), &RWAlert::date);
  return found;
}

// What can no longer be answered goes at once.
void AlertsController::InboxChanged() {
  hasNews = true;
  if (std::ranges::any_of(alerts, [](const RWAlert& alert) {
        const RWAlert* now = Inbox().alerts.Find(alert.id);
        return !now || now->read != alert.read;
      }))
    ShowAlerts();
}

// Nothing moves under a finger: while the player is further down, new ones wait.
void AlertsController::Update() {
  if (hasNews && scroller->ListPosition() < 100) ShowAlerts();
}

void AlertsController::ShowAlerts() {
  hasNews = false;
  const auto isChosen = [this](const RWAlert& alert) {
    return filters.empty() ||
           std::ranges::any_of(filters, [&](int kind) { return kinds[kind].type == alert.type; });
  };
  displayAlertsList = alerts = AlertsOfTab();
  std::erase_if(displayAlertsList,
                [&](const RWAlert& alert) { return !isChosen(alert) || !search->Fits(alert.nickname); });
  readAllButton->SetActive(!alerts.empty() && selectedTabIndex == New);
  clearAllButton->SetActive(!alerts.empty() && selectedTabIndex == Read);
  scroller->ReloadData(true);
  waiting->SetActive(!Inbox().isLoaded);
  if (!displayAlertsList.empty() || !Inbox().isLoaded) return emptyState->HideEmptyState();
  emptyState->ShowEmptyState(!search->searchBar->GetText().empty() ? EmptyStateEnum::ALERTS_SEARCH
                             : !filters.empty()                    ? EmptyStateEnum::ALERTS_FILTER
                                                                   : EmptyStateEnum::ALERTS);
}

CellView* AlertsController::GetCellView(ListView& list, int dataIndex, int) {
  const RWAlert& alert = displayAlertsList[static_cast<size_t>(dataIndex)];
  auto& cell = list.TakeCell<AlertsCell>(AlertsCell::LayoutFor(alert.type));
  cell.key = std::to_string(alert.id);
  cell.SetData(*this, alert);
  return &cell;
}

void AlertsController::ChooseFilters() {
  std::vector<std::string> labels;
  for (const auto& kind : kinds) labels.push_back(Localised::Of(kind.label));
  CanvasOverlay::Instance()
      ->Open<FilterPopup>("Filtering/FilterPopup")
      .Ask(Localised::Of("Filter"), labels, filters, [alive = Ref(*this)](const std::vector<int>& chosen) {
        if (alive) alive->FilterAlerts(chosen);
      });
}

void AlertsController::FilterAlerts(const std::vector<int>& chosen) {
  filters = chosen;
  filtersContainerPanel->ClearAllTabs();
  for (const int kind : filters)
    filtersContainerPanel->AddTab(ToUpper(Localised::Of(kinds[kind].label)), [this, kind] {
      auto others = filters;
      std::erase(others, kind);
      FilterAlerts(others);
    });
  ShowAlerts();
}

// --- Answers ---

void AlertsController::Accept(const RWAlert& request) {
  Send<AddFriendRequest>(request.custId, "")
      .Then(this, [this, id = request.id, loading = LoadingView()](const auto& answer) {
        if (answer->succeeded) MoveAlertToReadList(id);
      });
}

void AlertsController::Decline(const RWAlert& request) {
  Send<RejectFriendRequest>(request.custId)
      .Then(this, [this, id = request.id, loading = LoadingView()](const auto& answer) {
        if (answer->succeeded) MoveAlertToReadList(id);
      });
}

void AlertsController::ViewTrade(const RWAlert& alert) {
  if (alert.type == RWAlert::ReferralUsed)
    return ReferralRewardPopup::Open({.custId = alert.custId, .nickname = alert.nickname});
  TradeSummaryView::Show(alert.listingId);
  if (!alert.read) MoveAlertToReadList(alert.id);
}

void AlertsController::MoveAlertToReadList(int id) { Inbox().MarkAsRead({id}); }

// Also what a search or a filter hides.
void AlertsController::MarkAllAlertsAsRead() { Inbox().MarkAsRead(IdsOf(alerts)); }
void AlertsController::ClearAllAlerts() { Inbox().Remove(IdsOf(alerts)); }

// Only the places that the game has.
void AlertsController::ShowSocialLinks() {
  bool any = false;
  for (const char* place : {"communityChat", "communityPhotos", "communityNetwork", "communityNews"}) {
    const std::string address = RemoteConfigVariablesManager::GetStringVariable(place);
    Object& button = *socialLinks->Find(place);
    button.SetActive(!address.empty());
    any |= !address.empty();
    button.Get<Button>()->clicked.Add(this, [address] { Services::Current().browser.Open(address); });
  }
  socialLinks->SetActive(any);
}
