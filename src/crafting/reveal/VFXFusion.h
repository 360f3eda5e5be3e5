#pragma once
#include "engine/core/Routine.h"
#include "engine/ui/Particles.h"

// One card is made out of light: its outline first, then the card from below, and a shine over it.
class VFXFusion : public Component {
 public:
  double outlineDuration = 0.4, fuseDuration = 0.75, shineDuration = 0.6;  // seconds
  void PlayEffect();

  void Bind(Binder& bind) override;

 private:
  Ref<Object> outlineImage, cardMask, shineImage;
  Ref<Particles> sweepParticles, buildParticles, sparkleParticles;
  RoutineHandle running;
  Routine Effect();
  static void Reveal(Object& part, float amount);  // from below
};
