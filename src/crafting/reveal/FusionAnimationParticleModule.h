#pragma once
#include "ui/effects/ParticleHandler.h"

// Sparks that fly from each ingredient of a fusion to the middle of the circle, in the colour of its album.
class FusionAnimationParticleModule : public Component {
 public:
  void SetIngredientCount(int count);  // with their places
  BaseParticleHandler& GetParticleHandlerAtIndex(size_t index) const { return *fusionParticles[index]; }
  void Play();
  void Stop();

  void Bind(Binder& bind) override;

 private:
  std::vector<Ref<BaseParticleHandler>> fusionParticles;
};
