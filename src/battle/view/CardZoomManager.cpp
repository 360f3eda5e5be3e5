#include "battle/view/CardZoomManager.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<CardZoomManager> registered;
constexpr double fade = 0.15;
}  // namespace

void CardZoomManager::Bind(Binder& bind) {
  bind("gameCardView", gameCardView)("cardBack", cardBack)("toggle", toggle)("effectPanel", effectPanel);
  bind("gameCardMiniView", gameCardMiniView)("miniView", miniView)("miniTitle", miniTitle);
  bind("miniDescription", miniDescription);
  bind("toggleText", toggleBaseStatsText)("abilityScroller", abilityScroller);
  bind.Action("ToggleBaseOrCurrentCardStatsButtonPressed",
              &CardZoomManager::ToggleBaseOrCurrentCardStatsButtonPressed);
}

void CardZoomManager::StoreAllStatsAndDisplayCard(const GameCard& card) {
  originalCardReference = &card;
  isShowingBaseStats = false;
  object().SetActive(true);
  DisplayCard();
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  group.takesInput = true;
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, fade);
  shownView->object().rect.SetScale(0.7f);
  TweenTo(shownView->object(), Property::Scale, 1, 0.25).Ease(Easing::OutBack);
}

void CardZoomManager::DisplayCard() {
  cardCurrentStats = GameCard::CloneGameCard(*originalCardReference);
  nextCheck = world().clock.time + updateInterval;
  const bool faceUp = originalCardReference->isFaceUp;
  const bool isMini = faceUp && !Customer::Instance()->isFullCardZoomV2;
  shownView = isMini ? gameCardMiniView : gameCardView;
  gameCardView->object().SetActive(faceUp && !isMini);
  miniView->SetActive(isMini);
  cardBack->object().SetActive(!faceUp);
  toggle->SetActive(faceUp && HasChanged());
  effectPanel->SetActive(false);
  if (!faceUp) return cardBack->Show(*cardCurrentStats);
  shownView->forceOwned = true;
  shownView->LoadCardModel(cardCurrentStats->cardModel);
  if (const auto& lozenge = shownView->overlay->abilityLozenge)
    lozenge->object().SetActive(!shownView->cardModel->abilityTitle.empty() && !KeepsSecret());
  if (isMini) ShowMiniAbility();
  ShowStats();
}

// Hidden abilities are a secret before the opponent, not before the card's owner.
bool CardZoomManager::KeepsSecret() const {
  return cardCurrentStats->IsOpponents() && cardCurrentStats->HasOnlyHiddenAbilities();
}

bool CardZoomManager::HasChanged() const {
  const GameCard& card = *cardCurrentStats;
  return card.GetShownPower() != card.cardModel->power || card.GetShownEnergy() != card.cardModel->energy;
}

// Small cards have no room for it on their face.
void CardZoomManager::ShowMiniAbility() {
  const RWCardModel& model = *cardCurrentStats->cardModel;
  const bool seen = !KeepsSecret();
  miniTitle->object().SetActive(seen);
  miniDescription->object().SetActive(seen);
  miniTitle->SetText(model.abilityTitle);
  miniTitle->color = AlbumsData::ColourOf(model.albumKey, AlbumsData::Shade::Light);
  miniDescription->SetText(CardOverlay::WithIcons(model.abilityText));
}

void CardZoomManager::ShowStats() {
  const GameCard& card = *cardCurrentStats;
  shownView->overlay->SetPowerLabel(isShowingBaseStats ? card.cardModel->power : card.GetShownPower());
  shownView->overlay->SetEnergy(isShowingBaseStats ? card.cardModel->energy : card.GetShownEnergy());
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
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  group.takesInput = false;
  TweenTo(group, Property::Opacity, 0, fade).OnComplete([this] { object().SetActive(false); });
}

// Anywhere but on the effects, which may be scrolled.
void CardZoomManager::OnPointerClick(Pointer& pointer) {
  if (!pointer.hovered->GetInParent<CellView>()) ExitCardZoomButtonPressed();
}

void CardZoomManager::ToggleBaseOrCurrentCardStatsButtonPressed() {
  isShowingBaseStats = !isShowingBaseStats;
  ShowStats();
}
