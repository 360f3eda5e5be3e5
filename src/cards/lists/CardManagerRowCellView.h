#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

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
  void RefreshCellView();
  virtual void CardPressed();

  void Bind(Binder& bind) override;

 protected:
  Ref<CardOwnershipView> ownership;

 private:
  Ref<Object> container;
};
