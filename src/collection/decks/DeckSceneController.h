#pragma once
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/decks/DeckSlots.h"
#include "engine/ui/ListView.h"

class Button;
class DeckBuildingCollectionView;
class DeckBuildingTutorialController;
class DeckCardSlotsViewController;
class DeckOptionsPopup;
class EnergyCurve;
class Text;
struct GameConfig;

// What the player was building when a battle, a link or another screen came in between. Kept in the Customer;
// the builder opens with it again.
struct DeckDraft {
  std::optional<RWDeck> deck;
  std::vector<int> cards;
  bool duplicated = false;
};

// The player's decks: choosing one to play with, and everything that leads into the deck builder and out of
// it.
class DeckSceneController : public Component, public ListSource {
 public:
  std::vector<RWDeck> decksList;  // as shown
  std::optional<RWDeck> selectedDeck;
  int DeckSlotMax() const;
  bool HasRoom() const { return static_cast<int>(decksList.size()) < DeckSlotMax(); }

  void LoadDecks(std::function<void()> done = {});
  void UpdateViewWithDeck(const RWDeck& deck);
  // Orders the deck in the builder, else the selected one. The next save keeps it so.
  void Sort(void (DeckSlots::*order)());

  // --- Building ---
  void NewDeckButtonPressed();
  void EditDeckButtonPressed();
  void EditDeckCustomisation();  // its name and cosmetics
  // Opens the builder with a copy, which is no deck until it is saved. Loads the decks first if need be.
  void CopyDeck(const RWDeck& deck);
  void ShowLimitPopup();
  void SaveDeckButtonPressed();
  void ExitDeckBuildingEditMode();  // asks first when there is something to lose
  void DeleteDeck(const RWDeck& deck);
  void UpdateDecksListWithDeck(const RWDeck& deck);  // saved just now

  void GoButtonPressed(bool isPracticeGame);

  // Last played first, then the newest.
  static void OrderDecksList(std::vector<RWDeck>& decks);

  int GetNumberOfCells(ListView& list) override;
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;

 protected:
  Ref<Button> playButton;
  std::shared_ptr<GameConfig> config;  // of the screen that asks for a deck

  virtual void ShowDecks(const LoadedDecks& loaded);
  virtual bool OffersNewDeck() const { return true; }  // in front of all decks

 private:
  Ref<ListView> scroller;
  Ref<DeckCardSlotsViewController> deckCardSlotsView;
  Ref<EnergyCurve> energyCurve;
  Ref<Object> selectedDeckView, playButtons, emptyState, loadingSpinner, tryAgain;
  Ref<Text> deckNameLabel, countLabel;
  Ref<Object> editButtonLockIcon, cogLockIcon;  // where decks can be edited
  Ref<Button> practiceButton;
  Ref<DeckBuildingTutorialController> tutorial;
  Ref<DeckBuildingCollectionView> deckBuilder;

  bool dataLoaded = false, saving = false;
  std::optional<RWDeck> deckBeingBuilt;  // without a key: a new one
  bool unansweredSave = false;           // which may still arrive
  bool duplicatedDeck = false;           // leaving loses it even when nothing was changed

  void ShowSelectedDeck();
  void OpenBuilder(RWDeck deck, const std::string& title);
  void ResumeBuilding();
  void CloseBuilder();
  void AskToLeaveBuilder(std::function<void()> afterwards);
  void LeaveBuilder();  // without what was built
  void DirectlySaveDeck();
  void DeckOptionsButtonPressed();
  void KeepDeck(const RWDeck& deck);  // saved just now, in the list
  bool RefusedByTutorial() const;
};
