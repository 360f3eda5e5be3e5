#include "gallery/EffectsGallery.h"

#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "engine/core/Tween.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/MusicManager.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ImageFills.h"
#include "ui/effects/ItemDisplayerV2.h"
#include "ui/effects/JumpingLetters.h"
#include "ui/effects/PieChart.h"
#include "ui/effects/SpeechBubble.h"
#include "ui/effects/StarBurst.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/track/TrackProgress.h"

namespace {

Registered<EffectsGallery> registered;

struct Shelf {
  const char* album;
  const char* cards[3];
};
constexpr Shelf shelves[] = {
    {"SEA", {"CLOWNFISH", "DUMBOOCTOPUS", "BLUEWHALE"}},
    {"PAL", {"TYRANNOSAURUS", "TRICERATOPS", "WOOLLYMAMMOTH"}},
    {"SPA", {"SATURN", "HUBBLETELESCOPE", "BLACKHOLE"}},
};

}  // namespace

void EffectsGallery::Bind(Binder& bind) {
  bind("currency", currency)("burst", burst)("title", title)("chart", chart)("bubble", bubble);
  bind("chain", chain)("chest", chest)("card", cards)("cardSparkle", sparkles);
  bind.Action("RewardPressed", &EffectsGallery::RewardPressed);
  bind.Action("NextAlbum", &EffectsGallery::NextAlbum);
  bind.Action("BackPressed", &EffectsGallery::BackPressed);
}

void EffectsGallery::Start() {
  MusicManager::Instance()->CreateAndFadeInMusicOverTime(3);
  currency->Counter(Currency::coins).SetQuantity(12480);
  currency->Counter(Currency::gems).SetQuantity(320);
  currency->Counter(Currency::experience).SetQuantity(620);
  currency->ShowProgress(Currency::experience, {.points = 620, .next = 1000}, 1.2);
  currency->Counter(Currency::seasonPoints).SetQuantity(35);
  currency->ShowProgress(Currency::seasonPoints, {.points = 35, .next = 100}, 1.2);
  chart->SetPieChartValues({{"COMMON", 9}, {"RARE", 6}, {"EPIC", 3}, {"LEGENDARY", 2}},
                           {{"COMMON", Color::Hex("#AEBBD6")},
                            {"RARE", Color::Hex("#3FB4FF")},
                            {"EPIC", Color::Hex("#B45CFF")},
                            {"LEGENDARY", Color::Hex("#FFC63A")}},
                           false);
  chain->SetFillAmount(0);
  TweenTo(chain, &ImageFillChain::GetFillAmount, &ImageFillChain::SetFillAmount, 1, 3)
      .Loops(Tween::Endless, Loop::ThereAndBack);
  bubble->Say("Tap the chest!", 0);
  NextAlbum();
}

void EffectsGallery::RewardPressed() {
  Sounds::Play("Reward");
  chest->Get<Image>()->SetSprite("Rewards/goldChestOpen");
  currency->collectingEffectParent->rect.SetPosition(chest->rect.Position());
  burst->Burst();
  title->Play();
  Punch(chest, Property::Scale, 0.3f, 0.5, 8);
  currency->Collect(Currency::coins, 300, 0.2);
  currency->Collect(Currency::gems, 40, 0.5);
  currency->Collect(Currency::experience, 80, 0.8);
  currency->ShowProgress(Currency::experience, {.points = 700, .next = 1000}, 1.5);
  bubble->Say("Three hundred coins for you!", 3);
}

void EffectsGallery::NextAlbum() {
  album = (album + 1) % static_cast<int>(std::size(shelves));
  const Shelf& shelf = shelves[album];
  for (size_t i = 0; i < cards.size(); ++i) ImageManager::LoadImageForKey(shelf.cards[i % 3], cards[i]);
  for (const auto& sparkle : sparkles)
    sparkle->Recolour(AlbumsData::ColourOf(shelf.album, AlbumsData::Shade::Light));
  burst->Recolour(AlbumsData::ColourOf(shelf.album, AlbumsData::Shade::Light));
}

void EffectsGallery::BackPressed() { world().scenes.Load("Gallery"); }
