#pragma once
#include "cards/lists/CardManagerRowCellView.h"

class ListView;
class Text;

// A card of a list from which the player puts some together: how many copies are chosen, with plus and minus,
// and on the card itself why it can't be taken. Each tap chooses one more.
class ChoosingCardCell : public CardManagerRowCellView {
 public:
  void SetData(const CardModel& card) override;
  void CardPressed() override;
  static void ClosePopupsIn(const ListView& list);

  void Bind(Binder& bind) override;

 protected:
  Ref<Object> protectedCardPopup;

  virtual int Chosen() const = 0;
  virtual bool IsKeptBack() const = 0;  // protected, and not let go yet
  virtual void PlusButtonPressed() = 0;
  virtual void MinusButtonPressed() = 0;
  virtual void ReleaseCardButtonPressed() = 0;
  void Explain(const std::string& why);
  void ShowPopup(Object& popup);
  void ClosePopups();

 private:
  Ref<Object> addRemoveCardsPanel, cardPopup;
  Ref<Text> countLabel, cardPopupText;
  Timer explained;  // for long enough
};
