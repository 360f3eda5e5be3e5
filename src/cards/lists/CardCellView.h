#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/ui/CellPool.h"

class CardCollectionViewController;
class CardManagerRowCellView;

// A row of cards in a card list.
class CardCellView : public CellView {
 public:
  // Gives the row its cells; those it has already stay.
  void SetUp(CardCollectionViewController& screen, const std::string& cellTemplate, size_t count);
  void SetData(const CardList& cards);
  // Draws the cards, now that the row is in view. One in a hidden list waits for the list.
  void ShowCards() {
    if (object().ActiveInHierarchy()) StartRoutine(LoadCardModels());
  }
  void RefreshCellView() override;
  void OnEnable() override {
    if (active) ShowCards();
  }

  bool centred = false;  // else a row that isn't full begins at the left

 private:
  Ref<CardCollectionViewController> ccvc;
  std::vector<Ref<CardManagerRowCellView>> rowCellViews;
  void Arrange(size_t shown);
  Routine LoadCardModels();  // one a frame, so that a flung list stays smooth
};
