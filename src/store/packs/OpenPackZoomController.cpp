#include "store/packs/OpenPackZoomController.h"

#include "cards/views/CardManagerView.h"
#include "cards/views/CurrencyCardManager.h"
#include "cards/views/RarityEffectController.h"
#include "engine/core/Binder.h"
#include "engine/core/Sequence.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/StarBurst.h"

namespace {
Registered<OpenPackZoomController> registered;
}

void OpenPackZoomController::Bind(Binder& bind) {
  bind("card", card)("currency", currency)("cover", cover)("light", light);
}

std::optional<Color> OpenPackZoomController::Light() const {
  if (!cardModel || cardModel->rarityTier() == CardRarityTier::COMMON) return {};
  return Theme::Get().ColorOf("rarity" + std::string(NameOf(cardModel->rarityTier())));
}

void OpenPackZoomController::Compose() {
  // Shown, so that its pictures load, but below the screen.
  object().SetActive(true);
  object().rect.SetAnchoredPosition({0, -2 * object().Parent()->rect.Height()});
  card->object().SetActive(cardModel != nullptr);
  cover->SetActive(cardModel != nullptr);
  currency->object().SetActive(!cardModel);
  if (!cardModel) return currency->SetCurrencyAndQuantity(row.curid, row.qty);
  card->forceOwned = true;
  card->LoadCardModel(cardModel);
}

void OpenPackZoomController::ZoomIn() {
  const float side = static_cast<float>(Chance().Fraction()) * 600 - 300;
  object().rect.SetAnchoredPosition({0, -object().Parent()->rect.Height() / 2 - 200});
  object().rect.SetScale(0.4f);
  object().rect.SetAngle(side / 12);
  TweenTo(object(), Property::AnchoredY, 0, 0.4).Ease(Easing::OutSine);
  Sequence(this)
      .Append(TweenTo(object(), Property::AnchoredX, side, 0.2).Ease(Easing::OutSine))
      .Append(TweenTo(object(), Property::AnchoredX, 0, 0.2).Ease(Easing::InSine));
  TweenTo(object(), Property::Scale, 1, 0.4).Ease(Easing::OutBack);
  TweenTo(object(), Property::Rotation, 0, 0.4);
  if (!Light()) return;
  card->RarityEffect().ShowCardRarityGlowEffect(cardModel->rarityTier());
  light->object().SetActive(true);
  light->Recolour(*Light());
  light->Burst();
  if (cardModel->rarityTier() == CardRarityTier::RARE) return;
  // It can hardly wait.
  trembling = Sequence(this)
                  .Interval(0.5)
                  .Append(Shake(cover, Property::Rotation, {0, 0, 3}, 0.6))
                  .Loops(Tween::Endless);
}

void OpenPackZoomController::TurnOver() {
  turned = true;
  trembling.Kill();
  cover->rect.SetAngle(0);
  Sounds::Play("Card Flip");
  Sequence(this)
      .Append(TweenTo(object(), Property::RotationLongWay, TurnValue(0, 90, 0), 0.16).Ease(Easing::InSine))
      .Call([this] {
        cover->SetActive(false);
        light->object().SetActive(false);
        object().rect.SetRotation(Rotation::Angles({0, -90, 0}));
        card->ShowCardRarityEffect(cardModel->rarityTier());
        if (cardModel->acquireType == "limited") card->ShowLimitedEffect(cardModel->albumKey);
      })
      .Append(TweenTo(object(), Property::RotationLongWay, TurnValue(0, 0, 0), 0.24).Ease(Easing::OutBack));
}

void OpenPackZoomController::Leave() {
  TweenTo(object(), Property::AnchoredX, -object().Parent()->rect.Width(), 0.25)
      .Ease(Easing::InQuad)
      .OnComplete([this] { object().Destroy(); });
}
