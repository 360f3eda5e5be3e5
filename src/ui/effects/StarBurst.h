#pragma once
#include "engine/core/Tween.h"
#include "ui/effects/ParticleHandler.h"

class Image;

// Rays that turn behind a prize, and stars that fly from it: assets/templates/Effects/StarBurst.
class StarBurst : public BaseParticleHandler {
 public:
  bool playsAtOnce = true;
  bool staysLit = true;  // the rays stay after the burst
  bool turns = true;     // the rays; large ones that stand still cost nothing

  void Burst();
  void FadeOut();  // for good
  using BaseParticleHandler::Recolour;
  void Recolour(const Color& colour) override;

  void Bind(Binder& bind) override;
  void Awake() override { Recolour(startColour); }
  void Start() override;

 private:
  Ref<Image> rays;
  Color startColour;
};
