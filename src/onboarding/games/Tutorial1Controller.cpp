#include "onboarding/games/TeachingGame.h"

namespace {

// The first match: power, energy and arena, with one card more each turn. Turns end by themselves.
struct Tutorial1Controller : TeachingGame {
  static constexpr const char* abilityCard = "CLOWNFISH";

  Ref<Object> highlightCardTransform;  // where a card is shown enlarged

  void Bind(Binder& bind) override {
    TeachingGame::Bind(bind);
    bind("highlightCardTransform", highlightCardTransform);
    bind.Action("CloseCardAbilityPopup", &Tutorial1Controller::CloseCardAbilityPopup);
  }

  // --- The table grows with the game ---
  void SetUpTable() override {
    SwitchOff({"endTurnButton"});
    SetSlots(1);
  }
  void SetSlots(int count) {
    gameMaster->numberOfPlayerHandSlots = gameMaster->numberOfOpponentHandSlots = count;
    for (const Ref<SideView>& side : {battle->playerSide, battle->opponentSide})
      for (size_t i = 0; i < side->handSlots.size(); i++)
        side->handSlots[i]->SetActive(static_cast<int>(i) < count);
    ShowOuterSlots(count > 1);
  }

  void StartOfTurn(int round, int turn) override {
    TeachingGame::StartOfTurn(round, turn);
    if (turn == 0) Show(0);
    if (turn == 1) Show(3);
    if (turn == 2) ShowAbility();
  }
  void CardsPlayed(int round, int turn, const GameCards& cardsInPlay) override {
    constexpr double toRead = 5, toSettle = 0.5;
    TeachingGame::CardsPlayed(round, turn, cardsInPlay);
    if (static_cast<int>(cardsInPlay.size()) <= turn) return;
    Hide(std::array{0, 3, 5}.at(static_cast<size_t>(turn)));
    if (turn == 0) Show(1);
    EndTurnSoon(turn == 0 ? toRead : toSettle);
  }
  void EndCompareBeforeScore(int, int turn) override {
    if (turn != 0) return;
    HoldFor(3);
    Hide(1);
    Show(2);
  }
  void EndOfTurn(int round, int turn) override {
    TeachingGame::EndOfTurn(round, turn);
    if (turn == 0) Hide(2);
  }
  // The next turn's number is told here. All cards are back in the deck, so none is moved.
  void EndRecycleCards(int round, int turn) override {
    TeachingGame::EndRecycleCards(round, turn);
    SetSlots(std::min(turn + 1, 3));
  }

  // --- The card with an ability ---
  void ShowAbility() {
    GameCardManagerView* card = ViewOf(abilityCard);
    if (!card) return Show(5);
    Show(4);
    card->FlyTo(*highlightCardTransform, 0.3);
  }
  void CloseCardAbilityPopup() {
    Hide(4);
    Show(5);
    battle->cards->PutInPlace();
  }
};
Registered<Tutorial1Controller> registered;

}  // namespace
