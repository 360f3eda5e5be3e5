#pragma once
#include "cards/lists/CardCollectionViewController.h"
#include "trading/board/CommunityController.h"

class Button;
class CardManagerView;
class Text;

// Chooses the card of a new post. The strip at the top is the post as all will see it.
class PitlaneCardPostBuilding : public CardCollectionViewController {
 public:
  static PitlaneCardPostBuilding& Open(RWPitlaneMessage::Kind kind);
  Event<> posted;

  bool IsOffer() const { return kind == RWPitlaneMessage::Offer; }
  int Chosen() const { return chosen ? chosen->id : 0; }
  void Choose(const CardModel& card);  // null for none

  void Setup() override;
  void TabBarButtonPressed(int tab) override;
  void ShowEmptyState() override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  RWPitlaneMessage::Kind kind = RWPitlaneMessage::Want;
  CardModel chosen;
  RoutineHandle asking;
  Ref<Object> wantBackground, offerBackground;
  Ref<CardManagerView> cardManager;
  Ref<Text> statusLabel, cardNameLabel;
  Ref<Button> nextButton;

  void NextButtonPressed();
  void SlotPressed() { Choose(nullptr); }
  void GoBack();
  Routine Post();
};
