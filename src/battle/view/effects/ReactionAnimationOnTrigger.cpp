#include "battle/view/effects/ReactionAnimationOnTrigger.h"

#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<PowerAmountTriggerCollider> attack;
Registered<BlendAnimationOnTrigger> blends;
Registered<SetAnimatorTriggerOnTrigger> triggers;
Registered<PlayParticlesOnTrigger> bursts;
}  // namespace

void PowerAmountTriggerCollider::Bind(Binder& bind) { bind.Value("attackScore", attackScore); }

void ReactionAnimationOnTrigger::Bind(Binder& bind) {
  bind.Value("minReactionThreshold", minReactionThreshold)
      .Value("maxReactionThreshold", maxReactionThreshold);
}

void ReactionAnimationOnTrigger::Start() {
  if (!triggerObject) triggerObject = world().Find<PowerAmountTriggerCollider>(true);
  object().Get<TriggerVolume>()->entered.Add(this, [this](TriggerVolume& other) { OnTriggerEnter(other); });
}

void ReactionAnimationOnTrigger::OnTriggerEnter(const TriggerVolume& other) {
  if (!triggerObject || &other.object() != &triggerObject->object()) return;
  currentReaction = triggerObject->GetAttackScore();
  blendValue = (currentReaction - minReactionThreshold) / (maxReactionThreshold - minReactionThreshold);
}

void BlendAnimationOnTrigger::Bind(Binder& bind) {
  ReactionAnimationOnTrigger::Bind(bind);
  bind.Value("animatorFloatName", animatorFloatName).Value("taperOffRate", taperOffRate);
  bind.Value("hasTaperOff", hasTaperOff);
  animator = object().Get<Clips>();
}

void BlendAnimationOnTrigger::OnTriggerEnter(const TriggerVolume& other) {
  ReactionAnimationOnTrigger::OnTriggerEnter(other);
  animator->SetFloat(animatorFloatName, blendValue);
  isTapering = hasTaperOff;
}

void BlendAnimationOnTrigger::Update() {
  if (!isTapering) return;
  blendValue = std::max(0.0f, blendValue - static_cast<float>(world().clock.delta) * taperOffRate);
  animator->SetFloat(animatorFloatName, blendValue);
  isTapering = blendValue > 0;
}

void SetAnimatorTriggerOnTrigger::Bind(Binder& bind) {
  ReactionAnimationOnTrigger::Bind(bind);
  bind.Value("animatorTriggerName", animatorTriggerName);
  animator = object().Get<Clips>();
}

void SetAnimatorTriggerOnTrigger::OnTriggerEnter(const TriggerVolume& other) {
  ReactionAnimationOnTrigger::OnTriggerEnter(other);
  if (currentReaction > minReactionThreshold) animator->SetTrigger(animatorTriggerName);
}

void PlayParticlesOnTrigger::Bind(Binder& bind) {
  ReactionAnimationOnTrigger::Bind(bind);
  particles = object().GetInChildren<Particles>();
}

void PlayParticlesOnTrigger::OnTriggerEnter(const TriggerVolume& other) {
  ReactionAnimationOnTrigger::OnTriggerEnter(other);
  particles->Play();
}
