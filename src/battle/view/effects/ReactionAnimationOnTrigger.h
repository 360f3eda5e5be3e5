#pragma once
#include "engine/ui/Clips.h"
#include "engine/ui/Particles.h"
#include "engine/ui/TriggerVolume.h"
#include "engine/ui/TweenPlayer.h"

// An attack that passes through the scenery, with its size. Its object is a TriggerVolume.
class PowerAmountTriggerCollider : public Component {
 public:
  float attackScore = 0;
  float GetAttackScore() const { return attackScore; }
  void Bind(Binder& bind) override;
};

// Scenery that reacts when an attack comes past; its object is a TriggerVolume, too. The thresholds are the
// sizes of attacks that it answers not at all and fully; the classes below say how.
class ReactionAnimationOnTrigger : public Component {
 public:
  float minReactionThreshold = 0, maxReactionThreshold = 250;
  Ref<PowerAmountTriggerCollider> triggerObject;  // the first one of the scene unless it is set

  void Bind(Binder& bind) override;
  void Start() override;

 protected:
  float currentReaction = 0;  // the size of the last attack
  float blendValue = 0;       // where that lies between the thresholds, or beyond them

  virtual void OnTriggerEnter(const TriggerVolume& other);
};

// Sets a number of the object's animation, which falls back to 0.
class BlendAnimationOnTrigger : public ReactionAnimationOnTrigger {
 public:
  void Bind(Binder& bind) override;
  void Update() override;

 protected:
  void OnTriggerEnter(const TriggerVolume& other) override;

 private:
  Ref<Clips> animator;
  std::string animatorFloatName = "blend";
  float taperOffRate = 1;  // a second
  bool hasTaperOff = true, isTapering = false;
};

// Sets off the object's animation.
class SetAnimatorTriggerOnTrigger : public ReactionAnimationOnTrigger {
 public:
  void Bind(Binder& bind) override;

 protected:
  void OnTriggerEnter(const TriggerVolume& other) override;

 private:
  Ref<Clips> animator;
  std::string animatorTriggerName = "react";
};

class PlayParticlesOnTrigger : public ReactionAnimationOnTrigger {
 public:
  void Bind(Binder& bind) override;

 protected:
  void OnTriggerEnter(const TriggerVolume& other) override;

 private:
  Ref<Particles> particles;
};
