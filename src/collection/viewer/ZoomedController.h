#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/ui/ListView.h"
#include "ui/popups/Popup.h"

class Button;
class Text;
class Toggle;
class ViewerSettings;

// Shows one card large, over whatever screen asked for it, with all that can be done with it. Swiping leads
// through the other cards of the list.
//
//   ZoomedController::Open(Lists().searchCardModels, card).closed.Add(this, ...);
class ZoomedController : public Popup, public ListSource {
 public:
  static ZoomedController& Open(const CardList& cards, const CardModel& first);

  void SetCardModelsWithStartingCardModel(CardList cards, const CardModel& first);
  const CardList& Cards() const { return cardModels; }
  CardModel CurrentCard() const;

  int GetNumberOfCells(ListView& list) override;
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<ListView> scroller;
  Ref<Button> leftButton, rightButton, shareButton, tradeButton;
  Ref<Toggle> favouriteButton, protectButton;
  Ref<Text> tradeButtonLabel;
  Ref<Object> fuseButton, loadingSpinner;
  Ref<ViewerSettings> settings;

  CardList cardModels;
  int currentIndex = 0;
  float currentScrollPosition = 0;
  bool scrollingForward = true;

  void UpdateUIForIndex();
  void ShowTradeButton(bool owned, int unlocked);
  void GoTo(int index);
  void MoveLeft() { GoTo(currentIndex - 1); }
  void MoveRight() { GoTo(currentIndex + 1); }
  void Scrolled(float position);
  void SnapToNeighbour();
  void FavouriteButtonPressed();
  void ProtectTogglePressed();
  void ShareButtonPressed();
  void TradeCurrentCardModel();
  void ShowFusionView();
  void SettingsPressed();
};
