#include "battle/view/CardZoomManager.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CardZoomManager> registered;
}

void CardZoomManager::Bind(Binder& bind) {
  bind("gameCardView", gameCardView)("cardBack", cardBack)("toggle", toggle)("effectPanel", effectPanel);
  bind("toggleText", toggleBaseStatsText)("abilityScroller", abilityScroller);
  bind.Action("ExitCardZoomButtonPressed", &CardZoomManager::ExitCardZoomButtonPressed);
  bind.Action("ToggleBaseOrCurrentCardStatsButtonPressed",
              &CardZoomManager::ToggleBaseOrCurrentCardStatsButtonPressed);
}

void CardZoomManager::StoreAllStatsAndDisplayCard(const GameCard& card) {
  originalCardReference = &card;
  isShowingBaseStats = false;
  object().SetActive(true);
  DisplayCard();
  const Customer* customer = Customer::Instance();
  const float size = customer && !customer->isFullCardZoomV2 ? 0.72f : 1.0f;
  gameCardView->object().rect.SetScale(size * 0.7f);
  TweenTo(gameCardView->object(), Property::Scale, size, 0.25).Ease(Easing::OutBack);
}

void CardZoomManager::DisplayCard() {
  cardCurrentStats = GameCard::CloneGameCard(*originalCardReference);
  nextCheck = world().clock.time + updateInterval;
  const bool faceUp = originalCardReference->isFaceUp;
  gameCardView->object().SetActive(faceUp);
  cardBack->SetActive(!faceUp);
  toggle->SetActive(faceUp);
  effectPanel->SetActive(false);
  if (!faceUp) return;
  gameCardView->forceOwned = true;
  gameCardView->LoadCardModel(cardCurrentStats->cardModel);
  ShowStats();
}

void CardZoomManager::ShowStats() {
  const GameCard& card = *cardCurrentStats;
  gameCardView->overlay->SetPowerLabel(isShowingBaseStats ? card.cardModel->power : card.GetCurrentPower());
  gameCardView->overlay->SetEnergy(isShowingBaseStats ? card.cardModel->energy : card.GetCurrentEnergy());
  toggleBaseStatsText->SetText(
      Localised::Of(isShowingBaseStats ? "SHOW_CURRENT_CARD_STATS" : "SHOW_BASIC_CARD_STATS"));
  effectPanel->SetActive(true);
  abilityScroller->LoadCardData(card);
  effectPanel->SetActive(!isShowingBaseStats && !abilityScroller->Empty());
}

void CardZoomManager::Update() {
  if (!cardCurrentStats || isShowingBaseStats || world().clock.time < nextCheck) return;
  nextCheck = world().clock.time + updateInterval;
  const GameCard& live = *originalCardReference;
  if (live.position != CardPosition::IN_DECK && !cardCurrentStats->DoCardsMatch(live)) DisplayCard();
}

void CardZoomManager::ExitCardZoomButtonPressed() {
  abilityScroller->Clear();
  cardCurrentStats.reset();
  object().SetActive(false);
}

void CardZoomManager::ToggleBaseOrCurrentCardStatsButtonPressed() {
  isShowingBaseStats = !isShowingBaseStats;
  ShowStats();
}
