#include "battle/view/GameCardManagerView.h"

#include "battle/view/BattlePace.h"
#include "battle/view/effects/BattleEffect.h"
#include "battle/view/effects/CardAnimation.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<GameCardManagerView> registered;
}

void GameCardManagerView::Bind(Binder& bind) {
  group = object().GetOrAdd<CanvasGroup>();
  bind("card", card)("flippable", flippableObject)("flippable", dragRotator)("effectLayer", effectLayer);
  bind("powerEffect", powerEffect)("energyEffect", energyEffect)("arenaBonus", arenaBonus);
  bind("blackout", blackout)("hop", hop)("conditions", conditions)("activeBorder", cardActiveAnim);
  bind("cardBack", cardBack);
}

void GameCardManagerView::Show(GameCard& shownCard) {
  gameCard = &shownCard;
  const std::string& album = shownCard.cardModel->albumKey;
  cardBack->Show(shownCard);
  cardActiveAnim->Recolour(album);
  hop->InitialiseAnimationTypeFromAlbum(album);
  flippableObject->SetVisibleFace(shownCard.isFaceUp);
  UpdateOverlay();
}

void GameCardManagerView::UpdateOverlay() {
  if (!gameCard) return;
  if (gameCard->isFaceUp && card->cardModel != gameCard->cardModel) {
    card->forceOwned = true;
    card->LoadCardModel(gameCard->cardModel);
    card->overlay->inGameMode = true;
  }
  if (gameCard->isFaceUp) ShowChanges();
  if (!gameCard->isFaceUp) return;
  card->overlay->SetPower(gameCard->GetShownPower());
  card->overlay->SetEnergy(gameCard->GetShownEnergy());
}

// What has come over the card since it was shown last.
void GameCardManagerView::ShowChanges() {
  if (!gameCard->IsOpponents()) {
    if (gameCard->requiresHealAnim) CardAnimation::Play("Game/VFXCardHealV2", *effectLayer);
    if (gameCard->requiresSweepAnim) CardAnimation::Play("Game/VFXCardSweepRectTransform", *effectLayer);
  }
  PlayArenaBonusAnimation();
}

// Once a round, when the card lies on the table for all to see.
void GameCardManagerView::PlayArenaBonusAnimation() {
  const int bonus = gameCard->environmentBonus;
  if (gameCard->position != CardPosition::IN_PLAY || bonus <= gameCard->shownArenaBonus) return;
  gameCard->shownArenaBonus = bonus;
  const double turning = flippableObject->frontFacing ? 0 : BattlePace::reveal;
  After(turning, [this, bonus] {
    if (!gameCard) return;
    arenaBonus->SetCollectionBoost(gameCard->boostedKey, bonus);
    ShowBoostAfterDelay(bonus, true, ArenaBonusController::arrives);
  });
}

void GameCardManagerView::PlayEffect(std::string_view name, const void* cause) {
  BattleEffect::Play(name, *effectLayer, cause, &flippableObject->object());
}

void GameCardManagerView::ShowBoostAfterDelay(int boostValue, bool power, double delay) {
  After(delay, [this, boostValue, power] { (power ? powerEffect : energyEffect)->PlayEffect(boostValue); });
}

float GameCardManagerView::ScaleFor(const Object& place) const {
  return place.rect.WorldRect().width / std::max(object().rect.Width(), 1.0f);
}

Tween GameCardManagerView::FlyTo(Object& place, double seconds) {
  KillTweens(object());
  object().SetAsLastSibling();
  const Vec3 to = place.rect.Position();
  TweenTo(group, Property::Opacity, 1, 0.15);
  TweenTo(object(), Property::Scale, ScaleFor(place), seconds);
  TweenTo(object(), Property::Rotation, 0, seconds);
  return TweenTo(object(), Property::Position, to, seconds);
}

void GameCardManagerView::ComeFrom(Object& deck, Object& place) {
  PutOn(deck);
  object().rect.SetScale(ScaleFor(place));
  group->opacity = 0;
}

Tween GameCardManagerView::LeaveTo(Object& deck, double seconds) {
  constexpr double fading = 0.15;
  if (gameCard->IsOpponents() && flippableObject->frontFacing) flippableObject->FlipToBack();
  gameCard = nullptr;
  HideActiveOverlay();
  Tween flight = FlyTo(deck, seconds);
  TweenTo(group, Property::Opacity, 0, fading).Delay(seconds - fading);
  return flight;
}

void GameCardManagerView::PutOn(Object& place) {
  KillTweens(object());
  object().rect.SetScale(ScaleFor(place));
  object().rect.SetAngle(0);
  object().rect.SetPosition(place.rect.Position());
  group->opacity = 1;
}

void GameCardManagerView::SetBlackoutFilter(bool isFilterShowing) {
  blackout->SetActive(isFilterShowing);
  cardActiveAnim->SetDarkenedState(isFilterShowing);
}

void GameCardManagerView::ShowActiveOverlay() {
  hiding.Cancel();
  if (std::exchange(cardActiveShowing, true)) return;
  cardActiveTween.Kill();
  cardActiveAnim->object().SetActive(true);
  cardActiveAnim->SetAlpha(1);
  cardActiveTween = cardActiveAnim->UnmaskBorder();
}

void GameCardManagerView::HideActiveOverlay(double delay) {
  if (!cardActiveShowing || hiding.Pending()) return;
  hiding = After(delay, [this] {
    cardActiveShowing = false;
    cardActiveTween.Kill();
    cardActiveTween =
        TweenValue(this, 1.0f, 0, 0.5, [this](float alpha) { cardActiveAnim->SetAlpha(alpha); });
    cardActiveTween.OnComplete([this] { cardActiveAnim->object().SetActive(false); });
  });
}
