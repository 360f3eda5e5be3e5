#pragma once
#include "battle/view/AbilityScroller.h"
#include "battle/view/CardBackView.h"
#include "cards/views/CardManagerView.h"
#include "ui/navigation/BackHandler.h"

// Shows a card of the match enlarged, with its numbers now and what acts on it. What is seen are copies, made
// anew when the live card has changed.
class CardZoomManager : public BackHandler, public ClickHandler {
 public:
  CardZoomManager() : BackHandler(Rank::Popup) {}

  void StoreAllStatsAndDisplayCard(const GameCard& card);
  void ExitCardZoomButtonPressed();
  bool IsOpen() const { return object().ActiveSelf(); }

  void Bind(Binder& bind) override;
  void Update() override;
  void OnPointerClick(Pointer& pointer) override;
  void BackPressed() override { ExitCardZoomButtonPressed(); }

 private:
  static constexpr double updateInterval = 2;

  Ref<CardManagerView> gameCardView, gameCardMiniView;
  Ref<CardManagerView> shownView;  // one of them, as the player has chosen
  Ref<Object> miniView;
  Ref<Text> miniTitle, miniDescription;
  Ref<CardBackView> cardBack;
  Ref<Object> toggle, effectPanel;
  Ref<Text> toggleBaseStatsText;
  Ref<AbilityScroller> abilityScroller;
  const GameCard* originalCardReference = nullptr;  // of the match, which outlives the screen's zoom
  std::shared_ptr<GameCard> cardCurrentStats;
  bool isShowingBaseStats = false;
  double nextCheck = 0;

  void DisplayCard();
  bool KeepsSecret() const;
  bool HasChanged() const;
  void ShowMiniAbility();
  void ShowStats();
  void ToggleBaseOrCurrentCardStatsButtonPressed();
};
