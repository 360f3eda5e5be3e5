#pragma once
#include "ui/effects/ParticleHandler.h"

class Image;
class Panel;

// A card that lies face down, in the colours of its album.
class FusionCardBack : public BaseParticleHandler {
 public:
  // Fusion cards among the ingredients sparkle.
  void SetCardBackVisible(const std::string& albumKey, bool ultra);
  void EmitParticles() { ultraFusionParticlesMiniBurst->Play(); }

  void Bind(Binder& bind) override;

 private:
  Ref<Image> albumSign;
  Ref<Panel> edgeEffectImage;
  Ref<Object> ultraFusionParticlesContainer;
  Ref<Particles> ultraFusionParticlesMiniBurst;
};
