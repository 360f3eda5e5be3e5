#pragma once
#include "collection/decks/DeckSceneController.h"

// Where two players who are in a room together each choose the deck of their battle. Only decks that can be
// played are offered, and nothing is built here.
class FriendChallengeDecksController : public DeckSceneController {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Text> playLabel;

  void ShowDecks(const LoadedDecks& loaded) override;
  bool OffersNewDeck() const override { return false; }
  Routine StartInTime();
  void BackButtonPressed();
};
