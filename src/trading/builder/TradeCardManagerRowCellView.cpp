#include "trading/builder/TradeCardManagerRowCellView.h"

#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "trading/builder/TradeBuildingScene.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<TradeCardManagerRowCellView> registered;

int MyCopies(int card) {
  const auto owned = CardSummaryManager::Instance();
  return owned ? owned->UnlockedCountForCardModel(card) : 0;
}

}  // namespace

void TradeCardManagerRowCellView::Bind(Binder& bind) {
  ChoosingCardCell::Bind(bind);
  bind("progressBarText", progressBarText)("otherUserCount", otherUserCount);
  bind("protectedShade", protectedShade)("protectedCardPopupText", protectedCardPopupText);
  bind("releaseButton", releaseButton);
}

TradeBuildingScene& TradeCardManagerRowCellView::Builder() const {
  return static_cast<TradeBuildingScene&>(*ccvc);
}

int TradeCardManagerRowCellView::Card() const { return cardManager->cardModel->id; }

void TradeCardManagerRowCellView::SetData(const CardModel& card) {
  ChoosingCardCell::SetData(card);
  if (!card) return;
  const bool requesting = Builder().Step() == TradeBuildingScene::Requesting;
  progressBarText->SetText(Localised::Of("You Own: [NUMBER]", MyCopies(card->id)));
  otherUserCount->SetText(Localised::Of("They Own: [NUMBER]", Builder().TheirCopies(card->id).c));
  protectedShade->SetActive(IsKeptBack());
  releaseButton->SetActive(!requesting);
  protectedCardPopupText->SetText(
      requesting ? Localised::Of("[Name] has protected this card s", Builder().OtherName())
                 : Localised::Of("This card is protected so [no trade]"));
}

int TradeCardManagerRowCellView::Chosen() const { return Builder().Chosen(Card()); }

bool TradeCardManagerRowCellView::IsKeptBack() const {
  if (Builder().Step() == TradeBuildingScene::Requesting) return Builder().TheirCopies(Card()).p > 0;
  const auto owned = CardSummaryManager::Instance();
  return owned && owned->IsCardProtected(Card()) && !Builder().IsReleased(Card());
}

void TradeCardManagerRowCellView::PlusButtonPressed() {
  const bool requesting = Builder().Step() == TradeBuildingScene::Requesting;
  if (Builder().IsFull()) return Explain(Localised::Of("You've hit the 4 card MAXIMUM!"));
  if (Chosen() >= (requesting ? Builder().TheirCopies(Card()).Free() : MyCopies(Card())))
    return Explain(requesting ? Localised::Of("[Name] has no more unlocked copi", Builder().OtherName())
                              : Localised::Of("Sorry, you have no more unlocked"));
  if (IsKeptBack()) return ShowPopup(*protectedCardPopup);
  Builder().AddCard(Card(), cardManager->object().rect.WorldRect());
}

void TradeCardManagerRowCellView::MinusButtonPressed() { Builder().RemoveCard(Card()); }

void TradeCardManagerRowCellView::ReleaseCardButtonPressed() {
  const CardModel card = cardManager->cardModel;
  const std::string question = Localised::Count(
      MyCopies(card->id),
      "You have [NUMBER] available copy of this protected card.\\n Would you like to release it to trade?",
      "You have [NUMBER] available copies of this protected card.\\n Would you like to release them to "
      "trade?");
  BasicPopupController::Ask(card->name, question, "Release")
      .Then(&Builder(), [builder = &Builder(), card](bool release) {
        if (release) builder->Release(card->id);
      });
}
