#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Answer.h"
#include "trading/board/CommunityController.h"
#include "ui/popups/Popup.h"

class CardManagerView;
class Text;

// Before a post about a card goes up or comes down.
class PitlaneCardPostConfirmPopup : public Popup {
 public:
  static Answer<bool> AskToPost(const CardModel& card, RWPitlaneMessage::Kind kind);
  static void OfferToRemove(const RWPitlaneMessage& post);

  void Bind(Binder& bind) override;
  void Hidden() override { answer(false); }

 private:
  Ref<CardManagerView> cardManagerView;
  Ref<Text> titleLabel, areYouSureLabel;
  Ref<Object> postButton, removeButton;
  Answer<bool> answer;

  static Answer<bool> Ask(const CardModel& card, const char* title, const char* text, bool removes);
  void ConfirmPressed();
};
