#pragma once
#include "cards/db/DatabaseManager.h"
#include "ui/popups/Popup.h"

// Shows one card large, over whatever screen asked for it. Swiping leads through the other cards of the list.
//
//   CardViewer::Open(Lists().searchCardModels, card).closed.Add(this, ...);
class CardViewer : public Popup {
 public:
  static CardViewer& Open(const CardList& cards, const CardModel& first);

  virtual void SetCardModelsWithStartingCardModel(CardList cards, const CardModel& first) = 0;
};
