#pragma once
#include "engine/core/Sequence.h"
#include "engine/ui/Canvas.h"

// A shield that is pressed swells up towards the player, tilts, straightens with a bounce and shrinks back.
class ShieldFaceEasterEggTween : public Component {
 public:
  bool playOnAwake = false;

  void PlayTweens();
  void ResetPosition();

  void Bind(Binder& bind) override;
  void Start() override;
  void OnDisable() override;

 private:
  Ref<Object> shieldImage, shieldContainer, textContainer;
  Ref<Canvas> canvas;
  Tween playing;
};
