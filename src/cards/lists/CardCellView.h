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
  // Draws the cards, now that the row is in view: one a frame, so that a flung list stays smooth.
  Routine LoadCardModels();
  void RefreshCellView() override;

  bool centred = false;  // else a row that isn't full begins at the left

 private:
  Ref<CardCollectionViewController> ccvc;
  std::vector<Ref<CardManagerRowCellView>> rowCellViews;
  void Arrange(size_t shown);
};
