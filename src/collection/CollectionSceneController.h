#pragma once
#include "cards/lists/CardCollectionViewController.h"
#include "ui/navigation/BottomTabBarController.h"

class GenericNavBarController;
class Text;

// The player's collection: all cards by album and collection, the cards that can be fused, and the ways to
// the decks and to crafting.
class CollectionSceneController : public CardCollectionViewController, public BottomTabBarDelegate {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void OnDestroy() override;

  void BottomTabBarButtonPressed(int tab) override;
  void SetupViewSpecifics() override;
  void CheckFusions() override;
  void CardsShown() override { CheckFusions(); }  // the thread that made the list has read all cards by then
  SortCondition FirstOrder() const override;
  void ShowEmptyState() override;
  void ZoomInOnCardModel(const CardModel& card) override;

 private:
  enum Tab { MyCards, Fusion, Decks, Crafting };
  Ref<BottomTabBarController> bottomTabsBar;
  Ref<GenericNavBarController> genericNavBarController;
  Ref<Object> fusionAlertIcon, craftingAlertIcon;
  Ref<Text> fusionCountText, craftingCountText;
  Ref<Object> mainCanvas;  // all that is seen
  int selectedBottomTabIndex = MyCards;
  // The fusions were put in order by number owned, not the player's cards.
  bool numberOwnedIsOfFusions = false;
  // Of the player's cards, while the fusions are shown, which ask for one of their own.
  std::optional<FilterCriteria> rarityOfMyCards;

  bool InFusionTab() const { return selectedBottomTabIndex == Fusion; }
  void ShowMyCards();
  void ReturnToPlayersFilters();
  void ShowFusions();
  void ActiveSceneChanged(const std::string& to);
  void CheckCrafts();
};
