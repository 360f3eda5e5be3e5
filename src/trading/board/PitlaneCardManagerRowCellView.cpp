#include "app/Localised.h"
#include "cards/lists/CardManagerRowCellView.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "trading/board/PitlaneCardPostBuilding.h"

namespace {

// A card that a post may be about. A protected one isn't offered.
class PitlaneCardManagerRowCellView : public CardManagerRowCellView {
 public:
  void SetData(const CardModel& card) override {
    CardManagerRowCellView::SetData(card);
    if (!card) return;
    chosenMark->SetActive(Builder().Chosen() == card->id);
    protectedShade->SetActive(IsKeptBack());
    ownedCountLabel->SetText(
        Localised::Of("You Own: [NUMBER]", CardSummaryManager::Instance()->CardsOwnedForCardModel(card->id)));
  }
  void CardPressed() override {
    if (IsKeptBack()) return void(Punch(protectedShade, Property::Scale, 0.06f, 0.3));
    Builder().Choose(cardManager->cardModel);
  }
  void Bind(Binder& bind) override {
    CardManagerRowCellView::Bind(bind);
    bind("chosenMark", chosenMark)("protectedShade", protectedShade)("ownedCountLabel", ownedCountLabel);
  }

 private:
  Ref<Object> chosenMark, protectedShade;
  Ref<Text> ownedCountLabel;

  PitlaneCardPostBuilding& Builder() const { return static_cast<PitlaneCardPostBuilding&>(*ccvc); }
  bool IsKeptBack() const {
    return Builder().IsOffer() && CardSummaryManager::Instance()->IsCardProtected(cardManager->cardModel->id);
  }
};
Registered<PitlaneCardManagerRowCellView> registered;

}  // namespace
