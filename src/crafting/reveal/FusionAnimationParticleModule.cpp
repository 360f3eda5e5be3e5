#include "crafting/reveal/FusionAnimationParticleModule.h"

#include <numbers>

#include "crafting/reveal/RadialLayoutGroup.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FusionAnimationParticleModule> registered;
}

void FusionAnimationParticleModule::Bind(Binder& bind) { bind("sparks", fusionParticles); }

void FusionAnimationParticleModule::SetIngredientCount(int count) {
  auto& layout = *object().Get<RadialLayoutGroup>();
  layout.SetItemCount(count);
  layout.SetPositions();
  for (const auto& sparks : fusionParticles) {
    const Vec2 place = sparks->object().rect.AnchoredPosition();
    for (const auto& system : sparks->particleSystems)
      system->direction = std::atan2(-place.y, -place.x) * 180 / std::numbers::pi_v<float>;
  }
}

void FusionAnimationParticleModule::Play() {
  for (const auto& sparks : fusionParticles)
    if (sparks->object().ActiveSelf()) sparks->Play();
}

void FusionAnimationParticleModule::Stop() {
  for (const auto& sparks : fusionParticles) sparks->Stop();
}
