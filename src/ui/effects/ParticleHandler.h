#pragma once
#include <vector>

#include "engine/ui/Particles.h"
#include "ui/effects/AlbumColorableObject.h"

// The particle systems that make up one effect: all below it.
class BaseParticleHandler : public AlbumColorableObject {
 public:
  std::vector<Ref<Particles>> particleSystems;

  virtual void Recolour(const Color& colour);
  virtual void Recolour(const std::string& albumKey);
  void Play();
  void Stop();

  void Bind(Binder& bind) override;
};

// An effect on a card: it is as large as the card is shown.
class ParticleHandler : public BaseParticleHandler {
 public:
  Vec3 startingScale{1, 1, 1};
  std::vector<float> startingEmissionRates;
  bool effectsEnabled = true;
  bool overrideParticleScaling = false;  // keeps its own size

  void Awake() override;
  void Update() override;
  virtual void SetIntensity(float) {}
  virtual void SetAlpha(float alpha);

  void SetParticleOrderInLayer(int order);
  void SetParticleLayer(const std::string& layer);

 private:
  void ApplySorting();
  int order = 0;
  std::string layer;
};

// Lets an effect die away instead of cutting it off.
class FadeOutParticles : public BaseParticleHandler {
 public:
  double seconds = 0.6;
  void BeginFadeOut();
  void Bind(Binder& bind) override;
};
