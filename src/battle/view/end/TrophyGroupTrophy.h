#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"

// One place in a row of trophies.
class TrophyGroupTrophy : public Component {
 public:
  void SetFilled(bool filled);  // it is seen once it pops in
  void PlayTrophyPopAnimation(double delay);
  void PlayTrophyWonAnimation(double delay);
  void PlayTrophyLostAnimationAfterDelay();

  void Bind(Binder& bind) override;

 private:
  Ref<Image> trophyImage;
  Ref<Particles> newTrophyParticles;
};
