#include "store/packs/OpenPackZoomController.h"

#include "cards/views/CardFace.h"
#include "cards/views/CardManagerView.h"
#include "cards/views/CurrencyCardManager.h"
#include "cards/views/RarityEffectController.h"
#include "engine/core/Binder.h"
#include "engine/core/Sequence.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Theme.h"
#include "store/packs/OpenPackData.h"
#include "store/packs/PackTutorialBanner.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/StarBurst.h"

namespace {
Registered<OpenPackZoomController> registered;
}

void OpenPackZoomController::Bind(Binder& bind) {
  bind("card", card)("currency", currency)("currencySide", currencySide)("tutorialBanner", tutorialBanner);
  bind("coverSide", coverSide)("cover", cover)("light", light)("glow", glow);
}

std::optional<Color> OpenPackZoomController::Light() const {
  if (!cardModel || cardModel->rarityTier() == CardRarityTier::COMMON) return {};
  return Theme::Get().ColorNamed("rarity" + std::string(NameOf(cardModel->rarityTier())));
}

Object& OpenPackZoomController::Face() const { return cardModel ? card->object() : *currencySide; }

void OpenPackZoomController::Compose(Object& backstage) {
  Face().SetParent(backstage, false);
  Face().SetActive(true);
  coverSide->SetActive(cardModel != nullptr);
  if (!cardModel) {
    currency->banner->SetActive(OpenPackData::Get().starterPack);
    tutorialBanner->Explain(row.curid);
    return currency->SetCurrencyAndQuantity(row.curid, row.qty);
  }
  card->forceOwned = true;
  card->LoadCardModel(cardModel);
}

bool OpenPackZoomController::Composed() const { return !cardModel || card->frontFace->Settled(); }

bool OpenPackZoomController::HeedsTaps() const { return world().clock.time >= heedsFrom; }

void OpenPackZoomController::ZoomIn(double delay) {
  heedsFrom = world().clock.time + delay + 0.28;
  object().SetActive(true);
  object().rect.SetAnchoredPosition({0, -2 * object().Parent()->rect.Height()});
  After(delay, [this] { FlyIn(); });
}

void OpenPackZoomController::FlyIn() {
  if (!cardModel) Face().SetParent(object(), false);
  const float side = static_cast<float>(Chance().Fraction()) * 600 - 300;
  object().rect.SetAnchoredPosition({0, -object().Parent()->rect.Height() / 2 - 200});
  object().rect.SetScale(0.4f);
  object().rect.SetAngle(side / 12);
  TweenTo(object(), Property::AnchoredY, 0, flySeconds).Ease(Easing::OutSine);
  Sequence(this)
      .Append(TweenTo(object(), Property::AnchoredX, side, 0.2).Ease(Easing::OutSine))
      .Append(TweenTo(object(), Property::AnchoredX, 0, 0.2).Ease(Easing::InSine));
  TweenTo(object(), Property::Scale, 1, flySeconds).Ease(Easing::OutBack);
  straightening = TweenTo(object(), Property::Rotation, 0, flySeconds);
  if (Light()) After(flySeconds, [this] { Shine(); });
}

void OpenPackZoomController::Shine() {
  if (turned) return;
  glow->object().SetActive(true);
  glow->color = Light()->WithAlpha(0);
  TweenTo(glow, Property::Opacity, 1, 0.3);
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
  heedsFrom = world().clock.time + 0.45;
  trembling.Kill();
  straightening.Kill();
  object().rect.SetAngle(0);
  light->object().SetActive(false);
  glow->object().SetActive(false);
  cover->rect.SetAngle(0);
  Sounds::Play("Card Flip");
  Sequence(this)
      .Append(TweenTo(object(), Property::RotationLongWay, TurnValue(0, 90, 0), 0.16).Ease(Easing::InSine))
      .Call([this] {
        coverSide->SetActive(false);
        Face().SetParent(object(), false);
        object().rect.SetRotation(Rotation::Angles({0, -90, 0}));
      })
      .Append(TweenTo(object(), Property::RotationLongWay, TurnValue(0, 360, 0), 0.24).Ease(Easing::OutBack))
      .Interval(0.2)  // its light comes when the card rests: a frame has no time for both
      .Call([this] {
        card->ShowCardRarityEffect(cardModel->rarityTier());
        if (cardModel->acquireType == "limited") card->ShowLimitedEffect(cardModel->albumKey);
      });
}

void OpenPackZoomController::Leave() {
  coverSide->SetActive(false);
  if (cardModel) card->RarityEffect().object().SetActive(false);
  TweenTo(object(), Property::AnchoredX, -object().Parent()->rect.Width(), leaveSeconds)
      .Ease(Easing::InQuad)
      .OnComplete([this] { object().Destroy(); });
}
