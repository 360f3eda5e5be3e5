#pragma once
#include "engine/core/Object.h"
#include "ui/navigation/BottomTabBarController.h"

class DeckBuildingTutorialController;
class DeckSceneController;
class GenericNavBarController;
struct RWDeck;

// The deck scene with its three tabs: the player's decks, decks that the operator recommends, and decks by
// code.
class DeckSceneMasterController : public Component, public BottomTabBarDelegate {
 public:
  void BottomTabBarButtonPressed(int tab) override;
  // A copy of somebody else's deck, opened in the builder. False when there is no room for it.
  bool CopyDeck(const RWDeck& deck);

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  enum Tab { Decks, CuratedDecks, DeckCode };
  Ref<DeckSceneController> deckView;
  Ref<Object> curatedDecksView, deckCodeView;
  Ref<GenericNavBarController> navBar;
  Ref<BottomTabBarController> tabBar;
  Ref<DeckBuildingTutorialController> tutorial;
  void Show(int tab);
};
