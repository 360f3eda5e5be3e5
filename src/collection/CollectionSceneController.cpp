#include "collection/CollectionSceneController.h"

#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {
Registered<CollectionSceneController> registered;
const std::string rarity{NameOf(Criteria::RARITY)};
}  // namespace

void CollectionSceneController::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("bottomTabsBar", bottomTabsBar)("navBar", genericNavBarController);
}

void CollectionSceneController::Start() {
  const AppStaticData& app = AppStaticData::Get();
  if (app.collectionFilterCriteria) filterCriteraDictionary = *app.collectionFilterCriteria;
  currentSortingCondition = static_cast<SortCondition>(app.collectionSortCondition);
  RemovePermanentCriteria();
  CardCollectionViewController::Start();
}

void CollectionSceneController::OnDestroy() {
  CardCollectionViewController::OnDestroy();
  AppStaticData& app = AppStaticData::Get();
  app.collectionFilterCriteria = std::make_shared<FilterCriteriaDictionary>(filterCriteraDictionary);
  app.collectionSortCondition = static_cast<int>(currentSortingCondition);
}

// --- My cards and fusions ---

void CollectionSceneController::BottomTabBarButtonPressed(int tab) {
  if (tab == std::exchange(selectedBottomTabIndex, tab)) return;
  InFusionTab() ? ShowFusions() : ShowMyCards();
}

void CollectionSceneController::ShowMyCards() {
  genericNavBarController->SetTitle("card collection");
  RemovePermanentCriteria();
  topTabBar->ButtonOneUpdateUI();
  selectedTabIndex = 0;
  allHaveNeed = AllHaveNeed::HAVE;
  FetchCards(FetchCardStep::FILTERED_CARDS);
}

void CollectionSceneController::ShowFusions() {
  genericNavBarController->SetTitle("Fusion");
  filterCriteraDictionary.insert_or_assign(rarity, {.criteriaEnum = Criteria::RARITY,
                                                    .values = {static_cast<int>(CardRarityTier::FUSION),
                                                               static_cast<int>(CardRarityTier::ULTRAFUSION)},
                                                    .permanent = true});
  topTabBar->ButtonThreeUpdateUI();
  selectedTabIndex = 2;
  allHaveNeed = AllHaveNeed::ALL;
  FetchCards(FetchCardStep::FILTERED_CARDS);
}

CardCollectionViewController::SortCondition CollectionSceneController::FirstOrder() const {
  return InFusionTab() ? SortCondition::FUSION_READINESS : SortCondition::ID;
}

void CollectionSceneController::ShowEmptyState() {
  if (!InFusionTab()) return CardCollectionViewController::ShowEmptyState();
  constexpr std::array states{EmptyStateEnum::COLLECTION_FUSION_GOT, EmptyStateEnum::COLLECTION_FUSION_WANT,
                              EmptyStateEnum::COLLECTION_FUSION};
  emptyState->ShowEmptyState(states.at(static_cast<size_t>(selectedTabIndex)));
}
