#pragma once
#include "ui/effects/ParticleHandler.h"

// A short effect on a card whose whole course stands in its layout, as the first of its Clips: another effect
// is another layout. Gone when the clip has ended, or with the card.
class CardAnimation : public ParticleHandler {
 public:
  // One that plays there already begins anew. Without visual effects there is none.
  static void Play(const std::string& layout, Object& layer);

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  std::string sound;
};
