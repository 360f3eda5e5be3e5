#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"
#include "engine/core/Tween.h"

class CardCollectionViewController;
class CardManagerView;
class CardOwnershipView;

// One card of a card list. Lists that show more of it, or do something else at a tap, derive from it.
class CardManagerRowCellView : public Component {
 public:
  Ref<CardCollectionViewController> ccvc;  // the list's screen
  Ref<CardManagerView> cardManager;

  // Null leaves the place empty. The card itself is drawn once it comes into view.
  virtual void SetData(const CardModel& card);
  void LoadCardModel();
  virtual void RefreshCellView();
  virtual void CardPressed();

  // In some lists a card grows to fill the screen's zoom area, and goes back to its place.
  // The card comes into its first child; a second one, a "Cards/CardView", then shows all of it.
  Ref<Object> zoomView;
  virtual void ZoomCardIn();
  virtual void ZoomCardOut();

  void Bind(Binder& bind) override;
  void OnDisable() override;
  void OnDestroy() override;

 protected:
  Ref<CardOwnershipView> ownership;

 private:
  Ref<Object> container;
  struct Place {
    Vec2 anchorMin, anchorMax, anchoredPosition, sizeDelta;
  };
  Place ownPlace;  // of the card in its cell
  bool zoomIn = false;

  void ShowToRead(bool shown);
  Tween MoveCard(Object& parent, const Place& place);
};
