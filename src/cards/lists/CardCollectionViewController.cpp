#include "cards/lists/CardCollectionViewController.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "cards/db/DatabaseUpdater.h"
#include "cards/filters/FilterHelper.h"
#include "cards/filters/FilterViewController.h"
#include "cards/filters/FiltersContainerPanel.h"
#include "cards/lists/CardCellView.h"
#include "cards/lists/CollectionHeader.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardViewer.h"
#include "engine/core/Binder.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "ui/widgets/EmptyStateHelper.h"
#include "ui/widgets/SearchContainerController.h"

namespace {
Registered<CardCollectionViewController> registered;

bool Earlier(FetchCardStep step, FetchCardStep than) {
  return step != FetchCardStep::NONE && (than == FetchCardStep::NONE || step < than);
}
}  // namespace

void CardCollectionViewController::Bind(Binder& bind) {
  bind("scroller", scroller);
  bind.Optional("topTabBar", topTabBar).Optional("searchContainer", searchContainer);
  bind.Optional("filtersContainerPanel", filtersContainerPanel);
  bind.Optional("emptyState", emptyState)
      .Optional("waiting", waitingGameObject)
      .Optional("zoomView", zoomView);
  bind.Value("cell", cellTemplate).Value("cellAspect", cellAspect).Value("cardWidth", cardWidth);
}

// --- Life ---

void CardCollectionViewController::Start() {
  scroller->SetSource(*this);
  scroller->cellViewVisibilityChanged.Add(this, &CardCollectionViewController::CellViewVisibilityChanged);
  if (searchContainer) {
    searchContainer->searched.Add(this,
                                  [this](const std::string&) { FetchCards(FetchCardStep::SEARCH_CARDS); });
    searchContainer->GetCountOfFilters = [this] { return FiltersEnabled() ? GetCountOfFilters() : 0; };
    searchContainer->filterPressed.Add(this, [this] { FilterViewController::Open(*this); });
  }
  if (const auto cards = CardSummaryManager::Instance())
    cards->changed.Add(this, &CardCollectionViewController::CardsChanged);
  loadedView = true;
  Setup();
}

void CardCollectionViewController::Setup() {
  allHaveNeed = AllHaveNeed::HAVE;
  selectedTabIndex = 0;
  if (topTabBar) topTabBar->ButtonOneUpdateUI();
  StartLoadingData();
}

void CardCollectionViewController::StartLoadingData() {
  SetupViewSpecifics();
  if (lists->allCardModels.empty()) AskForNews();
  FetchCards(lists->allCardModels.empty() ? FetchCardStep::ALL_CARDS : FetchCardStep::FILTERED_CARDS);
}

// The device knows the player's cards well enough to begin with, also without a connection.
void CardCollectionViewController::AskForNews() {
  if (!Customer::Instance()) return;
  const auto updated = [list = Ref(this), known = DatabaseManager::Changes()](bool) {
    if (list && DatabaseManager::Changes() != known) list->FetchCards(FetchCardStep::ALL_CARDS);
  };
  DatabaseUpdater().FetchCardModels(updated, false);
}

// One that hasn't begun to load sees them then.
void CardCollectionViewController::CardsChanged() {
  if (loadedScrollView || fetching.Running()) FetchCards(FetchCardStep::ALL_CARDS);
}

void CardCollectionViewController::OnEnable() {
  if (!loadedView) return;
  if (!loadedScrollView || lists->collectionSortedCellData.empty()) return Setup();
  FetchCards(std::exchange(wanted, FetchCardStep::NONE));
}

void CardCollectionViewController::OnDisable() {
  // The routine ends with the showing; what it was doing is done when the screen comes back.
  if (Earlier(running, wanted)) wanted = running;
  running = FetchCardStep::NONE;
}

void CardCollectionViewController::OnDestroy() {
  if (worker.valid()) worker.wait();  // it reads the card database, which may end with the game
}

void CardCollectionViewController::Update() {
  if (loadedScrollView && cardsInRow != CardsThatFit()) FetchCards(FetchCardStep::SORT_CARDS);
}

// --- Fetching ---

void CardCollectionViewController::FetchCards(FetchCardStep step) {
  if (step > FetchCardStep::ALL_CARDS) staysInPlace = false;
  if (Earlier(step, wanted)) wanted = step;
  if (wanted == FetchCardStep::NONE || !object().ActiveInHierarchy()) return;  // else when it is shown
  if (!fetching.Running()) fetching = StartRoutine(FetchCardsEnumerator());
}

Routine CardCollectionViewController::FetchCardsEnumerator() {
  while (wanted != FetchCardStep::NONE) {
    if (waitingGameObject && !staysInPlace && wanted <= FetchCardStep::FILTERED_CARDS)
      waitingGameObject->SetActive(true);
    co_await Until([this] { return WorkerIdle(); });  // one that an earlier showing left behind
    running = std::exchange(wanted, FetchCardStep::NONE);
    if (UpdateCardIds()) running = std::min(running, FetchCardStep::FILTERED_CARDS);
    StartWorker(running);
    co_await Until([this] { return WorkerIdle(); });
    Guarded("Fetching cards", [this] { latest = worker.get(); });
    running = FetchCardStep::NONE;
  }
  ShowCards();
}

void CardCollectionViewController::StartWorker(FetchCardStep step) {
  auto pipeline = CreatePipeline();
  pipeline->criteria = FilterHelper::ValuesOf(filterCriteraDictionary);
  pipeline->featuredCollections = FilterHelper::FeaturedCollections();
  pipeline->allHaveNeed = allHaveNeed;
  if (searchContainer) pipeline->searchText = Trimmed(searchContainer->searchBar->GetText());
  pipeline->currentSortingCondition =
      currentSortingCondition == SortCondition::ID ? FirstOrder() : currentSortingCondition;
  pipeline->ascending = ascending;
  pipeline->language = LocalisationManager::Get().languageKey;
  pipeline->tagNames = LocalisationManager::TagNames();
  pipeline->cardsInRow = cardsInRow = CardsThatFit();
  if (const auto manager = CardSummaryManager::Instance()) pipeline->owned = manager->Snapshot();
  worker = std::async(std::launch::async, [pipeline = std::move(pipeline), step, before = latest] {
    pipeline->Run(step, *before);
    return std::make_shared<const CardLists>(std::move(pipeline->lists));
  });
}

bool CardCollectionViewController::WorkerIdle() const {
  // Time that is driven by hand may run far ahead of a thread.
  if (worker.valid() && world().clock.DrivenByHand()) worker.wait();
  return !worker.valid() || worker.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void CardCollectionViewController::ShowCards() {
  lists = latest;
  if (filtersContainerPanel) filtersContainerPanel->Show(*this);
  UpdateEmptyStateForNoCards();
  scroller->ReloadData(std::exchange(staysInPlace, true));
  loadedScrollView = true;
  if (waitingGameObject) waitingGameObject->SetActive(false);
  if (topTabBar) topTabBar->SetButtonsToInteractable();
  CardsShown();
}

void CardCollectionViewController::UpdateEmptyStateForNoCards() {
  if (!emptyState) return;
  if (!lists->searchCardModels.empty()) return emptyState->HideEmptyState();
  if (FiltersEnabled()) return emptyState->ShowEmptyState(EmptyStateEnum::COLLECTION_FILTER);
  if (searchContainer && !searchContainer->searchBar->GetText().empty())
    return emptyState->ShowEmptyState(EmptyStateEnum::COLLECTION_SEARCH);
  ShowEmptyState();
}

void CardCollectionViewController::ShowEmptyState() {
  constexpr std::array states{EmptyStateEnum::COLLECTION_GOT, EmptyStateEnum::COLLECTION_WANT,
                              EmptyStateEnum::COLLECTION_ALL};
  emptyState->ShowEmptyState(states.at(static_cast<size_t>(selectedTabIndex)));
}

// --- Choices ---

// Cards that the player needs have no copies to tell apart.
bool CardCollectionViewController::CanFilterBy(Criteria kind) const {
  using enum Criteria;
  const bool changesNothing = (kind == OWNED && allHaveNeed != AllHaveNeed::ALL) ||
                              (IsOneOf(kind, DUPLICATES, PROTECTED) && allHaveNeed == AllHaveNeed::NEED);
  return FilteredList::CanFilterBy(kind) && !changesNothing;
}

bool CardCollectionViewController::CanSortBy(SortCondition sort) const {
  using enum SortCondition;
  const bool changesNothing =
      IsOneOf(sort, RECEIVED, LAST_MODIFIED, NUMBEROWNED) && allHaveNeed == AllHaveNeed::NEED;
  return FilteredList::CanSortBy(sort) && !changesNothing;
}

void CardCollectionViewController::TabBarButtonPressed(int tab) {
  constexpr std::array modes{AllHaveNeed::HAVE, AllHaveNeed::NEED, AllHaveNeed::ALL};
  if (tab >= 0 && tab < static_cast<int>(modes.size())) {
    allHaveNeed = modes[static_cast<size_t>(tab)];
    selectedTabIndex = tab;
  }
  FetchCards(lists->allCardModels.empty() ? FetchCardStep::ALL_CARDS : FetchCardStep::ALL_HAVE_NEED_CARDS);
}

// --- Rows ---

size_t CardCollectionViewController::CardsThatFit() const {
  return std::max<size_t>(3, static_cast<size_t>(scroller->object().rect.Size().x / cardWidth));
}

int CardCollectionViewController::GetNumberOfCells(ListView&) {
  return static_cast<int>(lists->collectionSortedCellData.size());
}

float CardCollectionViewController::GetCellViewSize(ListView& list, int dataIndex) {
  const float cellWidth = list.object().rect.Size().x / static_cast<float>(std::max<size_t>(cardsInRow, 1));
  const bool header = lists->collectionSortedCellData[static_cast<size_t>(dataIndex)].index() == 0;
  return cellWidth * (header ? 3.0f / 7 : cellAspect);
}

CellView* CardCollectionViewController::GetCellView(ListView& list, int dataIndex, int) {
  const CardRow& data = lists->collectionSortedCellData[static_cast<size_t>(dataIndex)];
  if (const auto* collection = std::get_if<Shared<RWCollection>>(&data)) {
    auto& header = list.TakeCell<CollectionHeader>("Cards/CollectionHeader");
    header.SetCollection(*collection);
    return &header;
  }
  auto& row = list.TakeCell<CardCellView>("Cards/CardRow");
  row.SetUp(*this, cellTemplate, cardsInRow);
  row.SetData(std::get<CardList>(data));
  return &row;
}

void CardCollectionViewController::CellViewVisibilityChanged(CellView& cell) {
  // Behind another screen nothing is drawn; the list is filled anew when it comes back.
  if (!cell.active || !cell.object().ActiveInHierarchy()) return;
  if (auto* header = dynamic_cast<CollectionHeader*>(&cell)) return header->ShowCell();
  if (auto* row = dynamic_cast<CardCellView*>(&cell)) row->ShowCards();
}

void CardCollectionViewController::ZoomInOnCardModel(const CardModel& card) {
  CardViewer::Open(lists->searchCardModels, card).closed.Add(this, [this] {
    CheckFusions();
    RefreshFromZoomedView();
  });
}

void CardCollectionViewController::RefreshScrollerData() { scroller->ReloadData(true); }

void CardCollectionViewController::RefreshFromZoomedView() {
  refreshFromZoomedView = true;
  scroller->RefreshActiveCellViews();
  refreshFromZoomedView = false;
}
