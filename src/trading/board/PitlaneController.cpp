#include "trading/board/PitlaneController.h"

#include <set>

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/filters/CardSearch.h"
#include "cards/filters/FilterHelper.h"
#include "cards/filters/FilterViewController.h"
#include "cards/filters/FiltersContainerPanel.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "trading/TradePopups.h"
#include "trading/board/PitlaneCardPostBuilding.h"
#include "trading/board/PitlaneCardPostConfirmPopup.h"
#include "trading/board/PitlaneCell.h"
#include "trading/builder/TradeBuildingScene.h"
#include "ui/widgets/EmptyStateHelper.h"
#include "ui/widgets/SearchContainerController.h"

namespace {
Registered<PitlaneController> registered;
}

void PitlaneController::Bind(Binder& bind) {
  bind("scroller", scroller)("searchContainer", searchContainer)("emptyState", emptyState);
  bind("filtersContainerPanel", filtersContainerPanel)("waiting", waiting)("zoomView", zoomView);
  bind("postButton", postButton)("postLabel", postLabel);
  bind("reloadButton", reloadButton)("reloadLabel", reloadLabel);
  bind.Action("StartCreatingPostButtonPressed", &PitlaneController::StartCreatingPostButtonPressed);
  bind.Action("ReloadButtonPressed", &PitlaneController::GoToNewPosts);
}

CommunityController& PitlaneController::Board() const {
  return Customer::Instance()->Get<CommunityController>();
}

void PitlaneController::Start() {
  if (!Customer::Instance()) return;  // the screen leads to the sign-in
  scroller->SetSource(*this);
  searchContainer->searched.Add(this, [this](const std::string&) { ShowOthers(); });
  searchContainer->GetCountOfFilters = [this] { return FiltersEnabled() ? GetCountOfFilters() : 0; };
  searchContainer->filterPressed.Add(this, [this] { FilterViewController::Open(*this); });
  Board().changed.Add(this, [this](bool byPlayer) { byPlayer ? Reload() : CountNewPosts(); });
  // What can be answered is another.
  CardSummaryManager::Instance()->changed.Add(this, [this] { scroller->ReloadData(true); });
  Reload();
  Every(1, [this] { CheckTimerForCurrentTab(); });
}

void PitlaneController::OnEnable() {
  if (Started() && Customer::Instance()) Reload();
}

void PitlaneController::TabBarButtonPressed(int tab) {
  shownKind = tab == 0 ? Kind::Want : Kind::Offer;
  ShowOthers();
}

// --- What is shown ---

// Nothing moves under a finger: what others post waits behind a button, what they take back stays until then.
void PitlaneController::CountNewPosts() {
  std::set<std::string> shown;
  for (const RWPitlaneMessage& post : posts) shown.insert(post.key);
  const auto count = std::ranges::count_if(
      FilterPosts(), [&](const RWPitlaneMessage& post) { return !shown.contains(post.key); });
  if (count > 0 && posts.empty()) return Reload();
  reloadButton->object().SetActive(count > 0);
  reloadLabel->SetText(Localised::Count(count, "1 NEW MESSAGE", "[NUMBER] NEW MESSAGES"));
}

void PitlaneController::Reload() {
  posts = FilterPosts();
  reloadButton->object().SetActive(false);
  waiting->SetActive(!Board().initialDataLoaded);
  CheckTimerForCurrentTab();
  filtersContainerPanel->Show(*this);
  scroller->ReloadData(true);
  if (!posts.empty() || !Board().initialDataLoaded) return emptyState->HideEmptyState();
  const bool searches = !SearchedText().empty();
  emptyState->ShowEmptyState(searches                  ? EmptyStateEnum::TRADING_POST_SEARCH
                             : FiltersEnabled()        ? EmptyStateEnum::TRADING_POST_FILTER
                             : shownKind == Kind::Want ? EmptyStateEnum::TRADING_POST_WANTED
                                                       : EmptyStateEnum::TRADING_POST_OFFERED);
  if (!searches && FiltersEnabled())
    emptyState->OfferWayOn("Clear filters", [this] {
      ClearFilters();
      Reload();
    });
}

void PitlaneController::ShowOthers() {
  Reload();
  scroller->JumpToDataIndex(0);
}

void PitlaneController::GoToNewPosts() {
  Reload();
  scroller->JumpToDataIndex(0, {.seconds = 0.4, .easing = Easing::OutCubic});
}

std::string PitlaneController::SearchedText() const {
  return ToLower(Trimmed(searchContainer->searchBar->GetText()));
}

// Those of the board that filters and search let through.
std::vector<RWPitlaneMessage> PitlaneController::FilterPosts() {
  auto found = Board().Posts(shownKind);
  UpdateCardIds();
  const auto isAbout = [](const CardList& cards) {
    std::set<int> ids;
    for (const CardModel& card : cards) ids.insert(card->id);
    return [ids = std::move(ids)](const RWPitlaneMessage& post) { return ids.contains(post.cmid); };
  };
  if (FiltersEnabled())
    std::erase_if(found, std::not_fn(isAbout(FilterHelper::FilterCardsWithCriteria(
                             FilterHelper::ValuesOf(filterCriteraDictionary)))));
  if (const std::string text = SearchedText(); !text.empty()) {
    CardList cards;
    std::set<int> seen;
    for (const RWPitlaneMessage& post : found)
      if (const CardModel card = DatabaseManager::GetCardModel(post.cmid);
          card && seen.insert(post.cmid).second)
        cards.push_back(card);
    // First the cards, then what players post whose name holds one of the words.
    const auto isAuthor = [words = SearchWords(text)](const RWPitlaneMessage& post) {
      const std::string name = SearchKey(post.nickname);
      return std::ranges::any_of(words, [&](const auto& word) { return name.find(word) != name.npos; });
    };
    const auto others = std::ranges::stable_partition(
        found, isAbout(SearchCards(cards, text, LocalisationManager::TagNames())));
    found.erase(std::ranges::remove_if(others, std::not_fn(isAuthor)).begin(), found.end());
  }
  return found;
}

CellView* PitlaneController::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<PitlaneCell>("Trades/PitlaneCell");
  const RWPitlaneMessage& post = posts[static_cast<size_t>(dataIndex)];
  cell.key = post.key;
  cell.SetData(post, zoomView);
  cell.pressed.Clear();
  cell.pressed.Add(this, &PitlaneController::PitlaneCardPressed);
  return &cell;
}

// --- Answering a post ---

void PitlaneController::PitlaneCardPressed(const RWPitlaneMessage& post) {
  if (post.IsMine()) return PitlaneCardPostConfirmPopup::OfferToRemove(post);
  const bool wants = post.message == Kind::Want;
  if (wants && !CardSummaryManager::Instance()->IsCardOwned(post.cmid)) return;
  if (TradePopups::IsBanned()) return;
  const TradeCards card{post.cmid};
  TradeBuildingScene::Open({.nickname = post.nickname, .custId = post.custId}, wants ? TradeCards{} : card,
                           wants ? card : TradeCards{});
}

// --- Posting ---

void PitlaneController::CheckTimerForCurrentTab() {
  Board().ShowPause(shownKind, *postButton, *postLabel,
                    shownKind == Kind::Want ? "POST A CARD YOU WANT" : "POST A CARD TO TRADE AWAY");
}

void PitlaneController::StartCreatingPostButtonPressed() {
  if (!TradePopups::IsBanned())
    PitlaneCardPostBuilding::Open(shownKind).posted.Add(this, &PitlaneController::GoToNewPosts);
}
