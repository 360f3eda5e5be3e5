#include "trading/lists/TradesController.h"

#include "account/Customer.h"
#include "account/MultiAccountWarningPopup.h"
#include "app/AppStaticData.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "social/alerts/AlertsManager.h"
#include "social/friends/FriendRequests.h"
#include "trading/TradePopups.h"
#include "trading/TradeRequests.h"
#include "trading/board/PitlaneCardPostConfirmPopup.h"
#include "trading/board/PitlaneCell.h"
#include "trading/lists/TradeCell.h"
#include "trading/summary/TradeSummaryView.h"
#include "ui/lists/LoadedList.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/widgets/SearchContainerController.h"

namespace {
Registered<TradesController> registered;

constexpr EmptyStateEnum whenEmpty[] = {EmptyStateEnum::TRADES_SENT, EmptyStateEnum::TRADES_RECEIVED,
                                        EmptyStateEnum::TRADES_COMPLETED};

// The player finds the screen as they left it.
struct LastTab {
  int bottom = TradesController::Board;
};
}  // namespace

void TradesController::Bind(Binder& bind) {
  bind("list", list)("search", search)("tabBar", tabBar);
  bind("bottomTabBar", bottomTabBar)("board", board)("ownTrades", ownTrades)("postZoomView", postZoomView);
  bind.Action("CreateTradeButtonPressed", &TradesController::CreateTradeButtonPressed);
}

void TradesController::Start() {
  Customer* player = Customer::Instance();
  if (!player) return world().scenes.Load("AppLaunchScene");
  search->object().Find("filterButton")->SetActive(false);
  search->searched.Add(this, [this](const std::string&) {
    Search();
    list->scroller->JumpToDataIndex(0);
  });
  list->SetSource(*this);
  // Alerts tell of offers and answers as they come; one's own are made on a scene above this one, or on
  // another device, where they lock cards or free them.
  player->Get<AlertsManager>().alertsUpdated.Add(this, &TradesController::Refresh);
  player->Get<AlertsManager>().alertsUpdated.Add(this, &TradesController::CountNewOffers);
  CountNewOffers();
  player->possessionsChanged.Add(this, &TradesController::Refresh);
  player->Get<BlockedUsers>().changed.Add(this, &TradesController::Refresh);
  world().scenes.unloaded.Add(this, [this](const std::string&) {
    if (IsListInSight()) TabBarButtonPressed(selectedTabIndex);
  });
  player->Get<CommunityController>().changed.Add(this, [this](bool byPlayer) {
    if (byPlayer) Search();
  });
  player->Get<CardSummaryManager>().changed.Add(this, &TradesController::Search);
  Every(1, [this] {
    if (world().clock.UtcNow() < nextEnd) return;
    nextEnd = never;
    Refresh();
  });
  AppStaticData& app = AppStaticData::Get();
  const std::string id = std::exchange(app.deepLinkListingID, {});
  const int asked = std::exchange(app.sceneTab, -1);
  const int tab = asked >= 0 ? asked : player->Get<LastTab>().bottom;
  if (asked < 0 && id.empty()) MultiAccountWarningPopup::Remind();
  // Whoever asks for nothing sees new offers first: the badge on the way here has told of them.
  const bool own =
      !id.empty() || tab == OwnTrades || (asked < 0 && !player->Get<AlertsManager>().UnreadOffers().empty());
  bottomTabBar->ButtonPressedForIndex(own ? OwnTrades : Board);
  if (!id.empty()) ViewTradeSummary({.listingId = id});
}

// Behind another screen nothing is loaded: it would count as seen.
bool TradesController::IsListInSight() const {
  return ownTrades->ActiveSelf() && SceneUtilities::IsOnTop(object());
}

// Whoever waits at the board for an answer sees that it has come.
void TradesController::CountNewOffers() {
  const auto offers = Customer::Instance()->Get<AlertsManager>().UnreadOffers();
  bottomTabBar->SetBadge(OwnTrades, static_cast<int>(offers.size()));
}

void TradesController::Refresh() {
  if (IsListInSight()) list->Reload();
}

void TradesController::BottomTabBarButtonPressed(int tab) {
  Customer::Instance()->Get<LastTab>().bottom = tab;
  board->SetActive(tab == Board);
  ownTrades->SetActive(tab == OwnTrades);
  if (tab == OwnTrades) tabBar->ButtonPressedForIndex(selectedTabIndex);
}

void TradesController::TabBarButtonPressed(int tab) {
  constexpr const char* paths[] = {"offersMade", "offersReceived", "completedOffers"};
  if (std::exchange(selectedTabIndex, tab) != tab) {  // until the answer comes, nothing of the other tab
    trades.clear();
    shown.clear();
    posts.clear();
  }
  nextEnd = never;
  list->Load<GetOffersRequest>(
      [this, tab](const Offers& answer) {
        trades = tab == Completed ? answer.completed : answer.offers;
        if (tab == Received)
          std::erase_if(trades, [](const RWListing& trade) {
            return Customer::Instance()->Get<BlockedUsers>().Holds(trade.OtherId());
          });
        // The newest first.
        if (tab == Completed) {
          std::ranges::stable_sort(trades, std::greater(), &RWListing::endTime);
        } else {
          std::ranges::reverse(trades);
        }
        AwaitNextEnd();
        Search();
        if (tab == Received) ReadAlerts();
      },
      std::string(paths[tab]));
}

// An offer that ends before the player's eyes leaves the list.
void TradesController::AwaitNextEnd() {
  nextEnd = never;
  for (const RWListing& trade : trades)
    if (const int64_t end = trade.endTime + RWListing::timeToEnd;
        !trade.completed && end > world().clock.UtcNow())
      nextEnd = std::min(nextEnd, end);
}

// The list says more than the alerts.
void TradesController::ReadAlerts() const {
  const auto& inbox = Customer::Instance()->Get<AlertsManager>();
  inbox.MarkAsRead(inbox.UnreadOffers());
}

void TradesController::Search() {
  const bool searches = !search->searchBar->GetText().empty();
  shown = trades;
  std::erase_if(shown, [&](const RWListing& trade) { return !search->Fits(trade.OtherName()); });
  posts.clear();
  if (selectedTabIndex == Sent && !searches) {
    const auto& onBoard = Customer::Instance()->Get<CommunityController>();
    for (const auto kind : {RWPitlaneMessage::Want, RWPitlaneMessage::Offer})
      std::ranges::copy_if(onBoard.Posts(kind), std::back_inserter(posts), &RWPitlaneMessage::IsMine);
  }
  list->whenEmpty.state = searches ? EmptyStateEnum::TRADES_SEARCH : whenEmpty[selectedTabIndex];
  list->ShowRows();
}

CellView* TradesController::GetCellView(ListView& view, int dataIndex, int) {
  if (IsPost(dataIndex)) {
    const RWPitlaneMessage& post = posts[static_cast<size_t>(dataIndex)];
    auto& cell = view.TakeCell<PitlaneCell>("Trades/PitlaneCell");
    cell.key = post.key;
    cell.pressed.Clear();
    cell.pressed.Add(this, &PitlaneCardPostConfirmPopup::OfferToRemove);
    cell.SetData(post, postZoomView);
    return &cell;
  }
  const RWListing& trade = shown[static_cast<size_t>(dataIndex) - posts.size()];
  auto& cell = view.TakeCell<TradeCell>("Trades/TradeCell");
  cell.key = trade.listingId;
  cell.pressed.Clear();
  cell.pressed.Add(this, &TradesController::ViewTradeSummary);
  cell.SetData(trade);
  return &cell;
}

void TradesController::ViewTradeSummary(const RWListing& listing) {
  TradeSummaryView::Show(listing.listingId).changed.Add(this, [this, id = listing.listingId](bool hasEnded) {
    if (hasEnded) std::erase_if(trades, [&](const RWListing& trade) { return trade.listingId == id; });
    Search();
    list->Reload(true);
  });
}

void TradesController::CreateTradeButtonPressed() {
  if (!TradePopups::IsBanned()) world().scenes.Load("TradesSelectFriendScene", SceneMode::Add);
}
