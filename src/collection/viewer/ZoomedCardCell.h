#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/ui/CellPool.h"

class AspectRatioFitter;
class CardInfoModal;
class CardManagerView;
class CardOwnershipView;
class ScrollView;

// A page of the card viewer: one card, what the player has of it, and the info panels.
class ZoomedCardCell : public CellView {
 public:
  void SetCardModel(const CardModel& card);  // from its top on
  void LoadCardModel();                      // draws it, now that the page is in view
  void RefreshCellView() override;

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnRectChanged() override;

 private:
  CardModel cardModel;
  Ref<ScrollView> scrollView;
  Ref<Object> page, cardArea, infoModalContainer;
  Ref<AspectRatioFitter> cardPlace;
  Ref<CardManagerView> cardManagerView;
  Ref<CardOwnershipView> ownership;
  std::vector<Ref<CardInfoModal>> infoModals;

  void ShowDetails();
  void ToggleThumbnailMode(bool small);
  void LoadModals();
  void FlipPressed();
  void CutOffAround(bool cuts);
};
