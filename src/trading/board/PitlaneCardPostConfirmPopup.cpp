#include "trading/board/PitlaneCardPostConfirmPopup.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<PitlaneCardPostConfirmPopup> registered;
}

void PitlaneCardPostConfirmPopup::Bind(Binder& bind) {
  bind("cardManagerView", cardManagerView)("titleLabel", titleLabel)("areYouSureLabel", areYouSureLabel);
  bind("postButton", postButton)("removeButton", removeButton);
  bind.Action("ConfirmPressed", &PitlaneCardPostConfirmPopup::ConfirmPressed);
}

Answer<bool> PitlaneCardPostConfirmPopup::Ask(const CardModel& card, const char* title, const char* text,
                                              bool removes) {
  auto& popup =
      CanvasOverlay::Instance()->Open<PitlaneCardPostConfirmPopup>("Trades/PitlaneCardPostConfirmPopup");
  if (card) popup.cardManagerView->LoadCardModel(card);
  popup.titleLabel->SetText(Localised::Of(title));
  popup.areYouSureLabel->SetText(Localised::Of(text));
  popup.postButton->SetActive(!removes);
  popup.removeButton->SetActive(removes);
  return popup.answer;
}

Answer<bool> PitlaneCardPostConfirmPopup::AskToPost(const CardModel& card, RWPitlaneMessage::Kind kind) {
  return kind == RWPitlaneMessage::Want
             ? Ask(card, "LOOK FOR CARD", "ARE YOU SURE YOU WANT TO LOOK FO", false)
             : Ask(card, "TRADE CARD", "ARE YOU SURE YOU WANT TO POST TH", false);
}

void PitlaneCardPostConfirmPopup::OfferToRemove(const RWPitlaneMessage& post) {
  auto& board = Customer::Instance()->Get<CommunityController>();
  Ask(DatabaseManager::GetCardModel(post.cmid), "REMOVE MESSAGE", "ARE YOU SURE YOU WANT TO REMOVE", true)
      .Then(&board, [&board, post](bool yes) {
        if (yes) board.RemoveMessage(post);
      });
}

void PitlaneCardPostConfirmPopup::ConfirmPressed() {
  answer(true);
  Close();
}
