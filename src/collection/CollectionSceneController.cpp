#include "collection/CollectionSceneController.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/GameStaticData.h"
#include "collection/ReadyFusions.h"
#include "crafting/formulas/CraftingRequests.h"
#include "crafting/ingredients/FusionMenuController.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "onboarding/tutorials/OnboardingTutorialPopup.h"
#include "services/Services.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {
Registered<CollectionSceneController> registered;
using Tutorial = OnboardingTutorialPopup::TUTORIAL;
const std::string rarity{NameOf(Criteria::RARITY)};
}  // namespace

void CollectionSceneController::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("mainCanvas", mainCanvas)("bottomTabsBar", bottomTabsBar)("navBar", genericNavBarController);
  bind("fusionAlertIcon", fusionAlertIcon)("fusionCountText", fusionCountText);
  bind("craftingAlertIcon", craftingAlertIcon)("craftingCountText", craftingCountText);
}

void CollectionSceneController::Start() {
  const AppStaticData& app = AppStaticData::Get();
  if (app.collectionFilterCriteria) filterCriteraDictionary = *app.collectionFilterCriteria;
  currentSortingCondition = static_cast<SortCondition>(app.collectionSortCondition);
  ascending = app.collectionAscending;
  world().scenes.activeChanged.Add(
      this, [this](const std::string&, const std::string& to) { ActiveSceneChanged(to); });
  CardCollectionViewController::Start();
  Every(0, 1, [this] { CheckCrafts(); });
}

void CollectionSceneController::OnDestroy() {
  CardCollectionViewController::OnDestroy();
  if (!Customer::Instance()) return;  // the next player begins without them
  ReturnToPlayersFilters();
  AppStaticData& app = AppStaticData::Get();
  app.collectionFilterCriteria = std::make_shared<FilterCriteriaDictionary>(filterCriteraDictionary);
  app.collectionSortCondition = static_cast<int>(currentSortingCondition);
  app.collectionAscending = ascending;
}

void CollectionSceneController::SetupViewSpecifics() {
  AppStaticData& app = AppStaticData::Get();
  const std::string section = std::exchange(app.sceneSection, {});
  const int tab = std::exchange(app.collectionTabIndex, -1);
  bottomTabsBar->ButtonPressedForIndex(section == "FUSION"     ? Fusion
                                       : section == "DECKS"    ? Decks
                                       : section == "CRAFTING" ? Crafting
                                                               : tab);
  if (section.empty() && tab <= MyCards) OnboardingTutorialPopup::CheckToShow(Tutorial::COLLECTION);
}

// --- My cards and fusions ---

void CollectionSceneController::BottomTabBarButtonPressed(int tab) {
  // These are screens of their own, from which the player comes back to this one.
  if (tab == Decks) {
    GameStaticData::gameConfig = nullptr;  // no match is waiting for a deck
    return world().scenes.Load("DecksScene", SceneMode::Add);
  }
  if (tab == Crafting) return world().scenes.Load("CraftingScene", SceneMode::Add);
  if (tab == std::exchange(selectedBottomTabIndex, tab)) return;
  InFusionTab() ? ShowFusions() : ShowMyCards();
  OnboardingTutorialPopup::CheckToShow(InFusionTab() ? Tutorial::FUSION : Tutorial::COLLECTION);
}

void CollectionSceneController::ShowMyCards() {
  genericNavBarController->SetTitle("card collection");
  ReturnToPlayersFilters();
  if (currentSortingCondition == SortCondition::NUMBEROWNED && numberOwnedIsOfFusions)
    currentSortingCondition = SortCondition::ID;
  topTabBar->ButtonOneUpdateUI();
  selectedTabIndex = 0;
  allHaveNeed = AllHaveNeed::HAVE;
  FetchCards(FetchCardStep::FILTERED_CARDS);
}

void CollectionSceneController::ReturnToPlayersFilters() {
  RemovePermanentCriteria();
  if (const auto chosen = std::exchange(rarityOfMyCards, {}))
    filterCriteraDictionary.insert_or_assign(rarity, *chosen);
}

void CollectionSceneController::ShowFusions() {
  genericNavBarController->SetTitle("Fusion");
  numberOwnedIsOfFusions = currentSortingCondition != SortCondition::NUMBEROWNED;
  if (const FilterCriteria* chosen = filterCriteraDictionary.Find(rarity)) rarityOfMyCards = *chosen;
  filterCriteraDictionary.insert_or_assign(rarity, {.criteriaEnum = Criteria::RARITY,
                                                    .values = {static_cast<int>(CardRarityTier::FUSION),
                                                               static_cast<int>(CardRarityTier::ULTRAFUSION)},
                                                    .permanent = true});
  topTabBar->ButtonThreeUpdateUI();
  selectedTabIndex = 2;
  allHaveNeed = AllHaveNeed::ALL;
  FetchCards(FetchCardStep::FILTERED_CARDS);
}

void CollectionSceneController::ActiveSceneChanged(const std::string& to) {
  const bool shown = to == world().scenes.SceneOf(object());
  mainCanvas->SetActive(shown);
  if (!shown) return;
  bottomTabsBar->SelectTabUpdateUI(selectedBottomTabIndex + 1);
  if (Lists().allCardModels.empty()) return;
  CheckFusions();
  RefreshScrollerData();
}

void CollectionSceneController::CheckFusions() {
  if (InFusionTab()) ReadyFusions::MarkAsSeen();
  const int unseen = ReadyFusions::UnseenCount();
  fusionAlertIcon->SetActive(unseen > 0);
  fusionCountText->SetText(std::to_string(unseen));
}

void CollectionSceneController::CheckCrafts() {
  Customer* player = Customer::Instance();
  const int crafted = player ? player->Get<CraftingSlots>().ReadyCount(world().clock.UtcNow()) : 0;
  craftingAlertIcon->SetActive(crafted > 0);
  craftingCountText->SetText(std::to_string(crafted));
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

// A fusion card opens with what it takes.
void CollectionSceneController::ZoomInOnCardModel(const CardModel& card) {
  if (!InFusionTab()) return CardCollectionViewController::ZoomInOnCardModel(card);
  FusionMenuController::Open(card->formulaID).Then(this, [this](const Ref<FusionMenuController>& menu) {
    if (!menu) return;
    menu->closed.Add(this, [this] {
      CheckFusions();
      RefreshFromZoomedView();
    });
  });
}
