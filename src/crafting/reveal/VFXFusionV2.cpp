#include "crafting/reveal/VFXFusionV2.h"

#include "app/AppStaticData.h"
#include "crafting/reveal/FloatingCardStackContainerAnimation.h"
#include "crafting/reveal/FusionAnimationParticleModule.h"
#include "crafting/reveal/FusionCardBack.h"
#include "crafting/reveal/RadialLayoutGroup.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Panel.h"
#include "ui/audio/MusicManager.h"
#include "ui/audio/Sounds.h"
#include "ui/widgets/StaggeredInstantiateGameObject.h"

namespace {
Registered<VFXFusionV2> registered;
constexpr double floating = 0.9, flight = 1.9;  // seconds
}  // namespace

void VFXFusionV2::Bind(Binder& bind) {
  bind("spawnPoints", spawnPoints)("stack", stacks)("objectCreator", objectCreator);
  bind("fusionParticles", fusionParticles);
  bind("energyBall", energyBall)("ultraLight", ultraLight)("skipButton", skipButton);
  bind.Action("SkipAnimation", [this](Object&) { skipped = true; });
}

Routine VFXFusionV2::LoadCardsTest() {
  const auto ingredients = std::exchange(AppStaticData::Get().fusionIngredients, {});
  const size_t count = std::min(ingredients.size(), stacks.size());
  spawnPoints->SetItemCount(static_cast<int>(count));
  spawnPoints->SetPositions();
  fusionParticles->SetIngredientCount(static_cast<int>(count));
  fusionCardBacks.clear();
  for (size_t i = 0; i < count; ++i) {
    if (const CardModel card = DatabaseManager::GetCardModel(ingredients[i].first))
      co_await LoadStack(i, card, ingredients[i].second);
  }
}

Routine VFXFusionV2::LoadAndPlayAnimation() {
  skipButton->SetActive(true);
  co_await LoadCardsTest();
  if (MusicManager* music = MusicManager::Instance()) music->FadeToPause();
  Fly();
  co_await Until([this] { return skipped; }, floating + flight);
  if (MusicManager* music = MusicManager::Instance()) music->CreateAndFadeInMusicOverTime(10);
  skipButton->SetActive(false);
  spawnPoints->object().SetActive(false);
  fusionParticles->Stop();
  ultraLight->SetActive(false);
  // Its light fills the screen, out of which the card comes.
  KillTweens(energyBall->object());
  TweenTo(energyBall, Property::Scale, 5, 0.35).Ease(Easing::InQuad);
  TweenTo(energyBall, Property::Opacity, 0, 0.1).Delay(0.35);
}

Routine VFXFusionV2::LoadStack(size_t index, CardModel card, int copies) {
  constexpr int most = 10;
  Object& stack = stacks[index]->object();
  stack.DestroyChildren();
  objectCreator->InstantiateObjects(std::min(copies, most), stack.rect.Position(), stack);
  co_await Until([this] { return !objectCreator->isLoading; });
  if (card->IsFusion()) ultraLight->SetActive(true);
  for (FusionCardBack* back : objectCreator->GetObjectsCreated<FusionCardBack>())
    back->SetCardBackVisible(card->albumKey, card->IsFusion());
  if (const auto backs = objectCreator->GetObjectsCreated<FusionCardBack>();
      card->IsFusion() && !backs.empty())
    fusionCardBacks.emplace_back(backs.front());
  fusionParticles->GetParticleHandlerAtIndex(index).Recolour(card->albumKey);
  stacks[index]->SetupChildren();
  stacks[index]->UpdatePositions();
  Sounds::Play("Card Draw");
}

void VFXFusionV2::Fly() {
  using Stack = FloatingCardStackContainerAnimation;
  for (const auto& stack : stacks) {
    if (!stack->object().ActiveSelf()) continue;
    // They draw breath first.
    TweenTo(stack, &Stack::spreadInfluence, 1, floating / 2)
        .Ease(Easing::InOutSine)
        .Loops(2, Loop::ThereAndBack);
    TweenTo(stack, &Stack::cloudModeToLineModeLerp, 1, 0.5).Delay(floating);
    TweenTo(stack, &Stack::individualProgressTowardsTarget, 1, flight).Delay(floating).Ease(Easing::InQuad);
  }
  energyBall->object().SetActive(true);
  energyBall->object().rect.SetScale(0.1f);
  TweenTo(energyBall, Property::Scale, 1, flight).Delay(floating).Ease(Easing::InQuad);
  After(floating, [this] {
    Sounds::Play("Sweep");
    fusionParticles->Play();
    for (const auto& back : fusionCardBacks)
      if (back) back->EmitParticles();
  });
}
