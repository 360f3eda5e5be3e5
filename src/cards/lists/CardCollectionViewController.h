#pragma once
#include <future>

#include "cards/filters/FilteredList.h"
#include "cards/lists/CardListPipeline.h"
#include "engine/ui/ListView.h"
#include "ui/navigation/TabBarController.h"

class EmptyStateHelper;
class FiltersContainerPanel;
class SearchContainerController;

// Every screen that shows cards as a scrolling grid derives from this one, and its layout holds the list:
//
//   <Panel style="screen" components="TradeCards" cell="Trades/TradeCell">
//     <Template src="Cards/CardList" tabs="You have, You need, All"/>
//     ...
//
// `cell` is the template of one card; as many stand side by side as the width has room for. The class says
// what is different: which cards (CreatePipeline), what a tap does (ZoomInOnCardModel), what the tabs mean.
class CardCollectionViewController : public Component,
                                     public ListSource,
                                     public TabBarDelegate,
                                     public FilteredList {
 public:
  // Beside the filters. Whoever changes something calls FetchCards with the first stage concerned.
  AllHaveNeed allHaveNeed = AllHaveNeed::HAVE;
  int selectedTabIndex = 0;

  // --- The cards ---
  // Shows the list anew from a stage on. Calls may overlap: what was asked for last is what is shown.
  void FetchCards(FetchCardStep step);
  const CardLists& Lists() const { return *lists; }  // as they are on show
  void RefreshScrollerData();                        // keeps the place in the list
  // The viewer has closed: cards may have been protected meanwhile.
  void RefreshFromZoomedView();
  bool refreshFromZoomedView = false;
  Ref<Object> zoomView;  // where the cells of some lists enlarge their cards

  // --- What screens change ---
  virtual void Setup();  // at the start, and when the screen comes back without cards
  virtual void SetupViewSpecifics() {}
  virtual std::unique_ptr<CardListPipeline> CreatePipeline() { return std::make_unique<CardListPipeline>(); }
  virtual SortCondition FirstOrder() const { return SortCondition::ID; }  // until the player chooses one
  virtual void CardsShown() {}                                            // after each fetch
  virtual void ShowEmptyState();
  virtual void ZoomInOnCardModel(const CardModel& card);  // a cell was tapped
  virtual void AutoAddCard(const CardModel&) {}
  virtual void CheckFusions() {}
  void TabBarButtonPressed(int tab) override;
  void FiltersChanged() override { FetchCards(FetchCardStep::FILTERED_CARDS); }
  bool CanFilterBy(Criteria kind) const override;
  bool CanSortBy(SortCondition sort) const override;

  int GetNumberOfCells(ListView& list) override;
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void Start() override;
  void Update() override;
  void OnDisable() override;
  void OnDestroy() override;

 protected:
  Ref<ListView> scroller;
  // Whatever a layout lacks is left out.
  Ref<TabBarController> topTabBar;
  Ref<SearchContainerController> searchContainer;
  Ref<FiltersContainerPanel> filtersContainerPanel;
  Ref<EmptyStateHelper> emptyState;
  Ref<Object> waitingGameObject;

  void StartLoadingData();

 private:
  std::string cellTemplate = "Cards/CardCell";
  float cellAspect = 1.5f;  // height to width, with what stands below the card
  float cardWidth = 340;    // that is comfortable; at least three stand side by side
  std::shared_ptr<const CardLists> lists = std::make_shared<CardLists>();  // on show
  std::shared_ptr<const CardLists> latest = lists;                         // the next run goes on from these
  std::future<std::shared_ptr<const CardLists>> worker;
  RoutineHandle fetching;
  FetchCardStep wanted = FetchCardStep::NONE, running = FetchCardStep::NONE;
  size_t cardsInRow = 0;
  bool loadedView = false, loadedScrollView = false;
  bool staysInPlace = false;  // while only the cards change, and not what the player wants to see

  Routine FetchCardsEnumerator();
  void AskForNews();
  void CardsChanged();
  void StartWorker(FetchCardStep step);
  bool WorkerIdle() const;
  void ShowCards();
  void UpdateEmptyStateForNoCards();
  void CellViewVisibilityChanged(CellView& cell);
  size_t CardsThatFit() const;
};
