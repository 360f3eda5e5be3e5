#include "cards/views/RarityEffectController.h"

#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Theme.h"
#include "ui/effects/StarBurst.h"

namespace {

Registered<RarityEffectController> registered;

constexpr double delayBetweenBumpAnimations = 0.3;

// Of a tier that shines; none for the others.
ThemeColour ColourNameOf(CardRarityTier tier) {
  switch (tier) {
    case CardRarityTier::RARE:
      return "rarityRARE";
    case CardRarityTier::EPIC:
      return "rarityEPIC";
    case CardRarityTier::LEGENDARY:
      return "rarityLEGENDARY";
    case CardRarityTier::FUSION:
      return "rarityFUSION";
    case CardRarityTier::ULTRAFUSION:
      return "rarityULTRAFUSION";
    case CardRarityTier::MYTHIC:
      return "rarityMYTHIC";
    default:
      return nullptr;
  }
}

bool Bursts(CardRarityTier tier) {
  return ColourNameOf(tier) && tier != CardRarityTier::FUSION && tier != CardRarityTier::ULTRAFUSION;
}

void Play(StarBurst& burst, const Color& colour) {
  burst.object().SetActive(true);
  burst.Recolour(colour);
  burst.Burst();
}

}  // namespace

void RarityEffectController::Bind(Binder& bind) {
  bind("glow", glow)("burst", burst)("limitedStarburst", limitedStarburst);
}

void RarityEffectController::ShowCardRarityFullEffect(CardRarityTier tier) {
  ShowCardRarityGlowEffect(tier);
  if (Bursts(tier)) Play(*burst, Theme::Get().ColorOf(ColourNameOf(tier)));
}

void RarityEffectController::ShowCardRarityGlowEffect(CardRarityTier tier) {
  appearing.Cancel();  // the place may have got another card
  setRarityTier = tier;
  const ThemeColour colour = ColourNameOf(tier);
  burst->object().SetActive(false);
  glow->object().SetActive(bool{colour});
  if (!colour) return;
  glow->color = Theme::Get().ColorOf(colour).WithAlpha(0);
  TweenTo(glow, Property::Opacity, 1, 0.4);
}

void RarityEffectController::ShowLimitedEffect(const std::string& albumKey) {
  Play(*limitedStarburst, AlbumsData::ColourOf(albumKey, AlbumsData::Shade::Light));
}

void RarityEffectController::DoBumpAndAllRarityAnimationAtIndex(const RarityAnimationsData& data) {
  ShowCardRarityGlowEffect(CardRarityTier::COMMON);
  appearing = After(data.RowDelay() + data.index * delayBetweenBumpAnimations, [this, data] {
    DoBumpHighlightAnimation();
    appearing = After(0.45, [this, data] {
      ShowCardRarityFullEffect(data.rarityTier);
      const bool limited = data.acquireType == "limited" && data.cardManager && data.cardManager->cardModel;
      if (limited) data.cardManager->ShowLimitedEffect(data.cardManager->cardModel->albumKey);
    });
  });
}

void RarityEffectController::DoBumpHighlightAnimation() {
  Object& card = object().GetInParent<CardManagerView>()->object();
  Sequence(&card)
      .Append(TweenTo(card, Property::Scale, 1.1f, 0.3).Ease(Easing::OutSine))
      .Append(TweenTo(card, Property::Scale, 1, 0.15).Ease(Easing::InSine));
}
