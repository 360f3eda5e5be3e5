#pragma once
#include "engine/core/Object.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Snapshot.h"
#include "ui/effects/ParticleHandler.h"

// Chains and a padlock over a card that can't be moved. The chains are drawn across it, then the padlock
// snaps shut; at the end everything comes loose and falls.
class VFXLockCard : public ParticleHandler {
 public:
  void PlayEffect();
  void UnlockCardAnimation();  // whoever made it takes it away afterwards
  bool IsPlaying() const { return isPlaying; }

  void Bind(Binder& bind) override;

 private:
  double duration = 0.5;                    // of drawing all chains
  std::vector<Ref<Image>> chainImages;      // one after another, each from its left end
  Ref<Object> upperChain, lowerChain;       // what they hang on
  Ref<Object> padlockBody, padlockShackle;  // the shackle stands open at first
  Ref<CanvasGroup> padlock, lockCanvasGroup;
  Ref<Snapshot> still;  // of the closed lock
  Ref<MaskArea> chainsMask;
  Ref<Particles> chainParticles;
  bool isPlaying = false;

  Routine DrawChains();
  void MoveSparks(const Image& chain) const;
  void ClosePadlock();
};
