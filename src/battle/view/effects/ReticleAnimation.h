#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Image.h"

// Rings that assemble on a target one after another, and take themselves apart again. Its layout has the
// parts "ring" and their numbers, one of each for every ring: a new reticle is a new layout.
class ReticleAnimation : public Component {
 public:
  void PlayTargetAnimation(bool willPlayFullThenDestroy);
  void PlayTargetAnimationInReverse();
  void ResetAnimation();

  void Bind(Binder& bind) override;

 private:
  enum class ReticleAnimationType {
    Scale,
    Rotate,
    Fade,
    ScaleFade,
    RotateFade,
    ScaleRotate,
    ScaleRotateFade,
    FadeScaleFade
  };
  struct Ring {
    Ref<Image> image;
    ReticleAnimationType kind;
    float time;  // seconds
    Easing ease;
    float base, target;                    // at rest and shown: a scale, or else an angle
    float secondaryBase, secondaryTarget;  // the angle of what has a scale, too
    float fadeInTime;
  };
  std::vector<Ring> rings;
  Color hiddenColor = Color::White(0), defaultColor = Color::White();
  double delay = 0.2;  // from one ring to the next
  bool willPlayFullAndThenDestroy = false;

  void PlayRing(const Ring& ring, bool forward);
  Routine Assemble();
  Routine TakeApart();
};

// Sends the reticle of a card's album from one place to another.
class ReticleCrosshairController : public Component {
 public:
  void SpawnAndPlayReticle(const std::string& albumKey, Object& targetParent, const Object& source);
  static std::string SelectReticleFromAlbumKey(const std::string& albumKey);
};
