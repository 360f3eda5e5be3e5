#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class FloatingCardStackContainerAnimation;
class FusionAnimationParticleModule;
class FusionCardBack;
class Panel;
class RadialLayoutGroup;
class StaggeredInstantiateGameObject;

// The ingredients of a fusion, face down in a circle of stacks, fly together into one light. What comes out
// of it is the result view's to show.
class VFXFusionV2 : public Component {
 public:
  // Until the light is there, or the player has seen enough.
  Routine LoadAndPlayAnimation();
  Routine LoadCardsTest();  // only the stacks

  void Bind(Binder& bind) override;

 private:
  Ref<RadialLayoutGroup> spawnPoints;
  std::vector<Ref<FloatingCardStackContainerAnimation>> stacks;
  std::vector<Ref<FusionCardBack>> fusionCardBacks;  // the first of each ingredient that was fused itself
  Ref<FusionAnimationParticleModule> fusionParticles;
  Ref<StaggeredInstantiateGameObject> objectCreator;
  Ref<Panel> energyBall;
  Ref<Object> ultraLight, skipButton;
  bool skipped = false;

  Routine LoadStack(size_t index, CardModel card, int copies);
  void Fly();
};
