#pragma once
#include "battle/view/effects/ReactionAnimationOnTrigger.h"

// Plays the TweenPlayers of its object, further and longer for a larger attack. While they play it takes no
// notice of another one.
class TweenAnimationOnTrigger : public ReactionAnimationOnTrigger {
 public:
  void Bind(Binder& bind) override;
  void Awake() override;

 protected:
  std::vector<Ref<TweenPlayer>> tweens;
  bool isBlended = true;
  bool willRestartTween = false;  // plays them as they are

  void OnTriggerEnter(const TriggerVolume& other) override;
  virtual void PlayBlendedTweens();
  void Scale(size_t index);

 private:
  std::vector<AnimatedValue> targetVectors;  // ends and times as the layout has them
  std::vector<double> tweenTimes;
};

// There with one attack, back with the next.
class TweenPingPongOnTrigger : public TweenAnimationOnTrigger {
 public:
  void Bind(Binder& bind) override;

 protected:
  void PlayBlendedTweens() override;

 private:
  Easing forwardEase, reverseEase;
  bool isBackwards = false;
};

// With a burst when it is back.
class TweenWithCompleteParticlesAnimationOnTrigger : public TweenAnimationOnTrigger {
 public:
  void Bind(Binder& bind) override;

 protected:
  void PlayBlendedTweens() override;

 private:
  Ref<Particles> particles;
};

// Changes the tweens below it, for trying them out.
class TweenAnimationEditDelay : public Component {
 public:
  double increaseDelayBy = 0;
  bool autokillValue = false;
  void ApplyAdjustment();  // they begin later
  void ApplyAutokill();
  void Bind(Binder& bind) override;
};

// For an animation that lets go of something: the part "detaches" moves to "newParent", where it is seen.
class ReparentTransformAnimationEvent : public Component {
 public:
  void ReparentTransform();
  void Bind(Binder& bind) override;

 private:
  Ref<Object> targetToDetatch, newParent;
};
