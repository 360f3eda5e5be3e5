#pragma once
#include "cards/views/CardViewer.h"
#include "engine/ui/ListView.h"

class Button;
class Text;
class Toggle;
class ViewerSettings;

// The viewer, with all that can be done with a card.
class ZoomedController : public CardViewer, public ListSource {
 public:
  void SetCardModelsWithStartingCardModel(CardList cards, const CardModel& first) override;
  const CardList& Cards() const { return cardModels; }
  CardModel CurrentCard() const;

  int GetNumberOfCells(ListView& list) override;
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  ZoomedController() { comesBack = true; }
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
  bool openedFromFusion = false, openedFromPack = false;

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
