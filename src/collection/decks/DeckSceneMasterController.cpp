#include "collection/decks/DeckSceneMasterController.h"

#include "app/AppStaticData.h"
#include "collection/decks/DeckBuildingTutorialController.h"
#include "collection/decks/DeckSceneController.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<DeckSceneMasterController> registered;
}

void DeckSceneMasterController::Bind(Binder& bind) {
  bind("deckView", deckView)("curatedDecksView", curatedDecksView)("deckCodeView", deckCodeView);
  bind("navBar", navBar)("tabBar", tabBar)("tutorial", tutorial);
}

void DeckSceneMasterController::Start() {
  for (const Tab tab : {CuratedDecks, DeckCode})
    tabBar->GetButton(tab)->object().Find("lock")->SetActive(tutorial->CheckDeckBuildingLocked());
  const bool fromLink = !AppStaticData::Get().deckCode.empty();
  if (fromLink) tabBar->ButtonPressedForIndex(DeckCode);
}

void DeckSceneMasterController::BottomTabBarButtonPressed(int tab) {
  if (tab != Decks && tutorial->CheckDeckBuildingLocked()) {
    tutorial->ShowUnlockPopup();
    tabBar->SelectTabUpdateUI(Decks + 1);
    return;
  }
  Show(tab);
}

void DeckSceneMasterController::Show(int tab) {
  constexpr const char* titles[] = {"DECKS", "CURATED DECKS", "DECK CODE"};
  navBar->SetTitle(titles[tab]);
  deckView->object().SetActive(tab == Decks);
  curatedDecksView->SetActive(tab == CuratedDecks);
  deckCodeView->SetActive(tab == DeckCode);
}

bool DeckSceneMasterController::CopyDeck(const RWDeck& deck) {
  if (!deckView->HasRoom()) {
    deckView->ShowLimitPopup();
    return false;
  }
  tabBar->ButtonPressedForIndex(Decks);
  deckView->CopyDeck(deck);
  return true;
}
