/*
 * Lets an entering trigger play the TweenPlayers found below the object, with ends and durations
 * scaled by blendValue. Awake notes the layout's values, OnTriggerEnter drops what comes during a
 * play, and PlayBlendedTweens, which the subclasses override, does the playing. Two further
 * components stand apart: one edits tweens in bulk, the other moves a part to a new parent.
 */
#include "battle/view/effects/TweenAnimationOnTrigger.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<TweenAnimationOnTrigger> tweens;
Registered<TweenPingPongOnTrigger> pingPong;
Registered<TweenWithCompleteParticlesAnimationOnTrigger> withParticles;
Registered<TweenAnimationEditDelay> delays;
Registered<ReparentTransformAnimationEvent> reparents;
}  // namespace

void TweenAnimationOnTrigger::Bind(Binder& bind) {
  ReactionAnimationOnTrigger::Bind(bind);
  bind.Value("isBlended", isBlended).Value("willRestartTween", willRestartTween);
}

void TweenAnimationOnTrigger::Awake() {
  // The three lists run in step, one entry for each tween, and Scale relies on the shared index.
  tweens.clear();
  targetVectors.clear();
  tweenTimes.clear();
  for (TweenPlayer* tween : object().GetAllInChildren<TweenPlayer>()) {
    tweens.emplace_back(tween);
    targetVectors.push_back(tween->to);
    tweenTimes.push_back(tween->duration);
  }
}

void TweenAnimationOnTrigger::OnTriggerEnter(const TriggerVolume& other) {
  // The first tween alone decides whether a play is still running. The check precedes the base
  // class, so a dropped trigger reaches neither it nor the tweens.
  if (tweens.front()->Playing()) return;
  ReactionAnimationOnTrigger::OnTriggerEnter(other);
  PlayBlendedTweens();
}

void TweenAnimationOnTrigger::Scale(size_t index) {
  // Works from the noted values, not from the tween's present ones, so plays don't compound: a
  // duration of 0.4 with a blend of 1.5 is 0.6 every time.
  tweens[index]->to = targetVectors[index] * blendValue;
  tweens[index]->duration = tweenTimes[index] * blendValue;
}

void TweenAnimationOnTrigger::PlayBlendedTweens() {
  if (!willRestartTween && !isBlended) blendValue = 1;
  if (!willRestartTween && (!isBlended || blendValue <= 0)) return;
  for (size_t i = 0; i < tweens.size(); i++) {
    if (!willRestartTween) Scale(i);
    tweens[i]->Restart();
  }
}

void TweenPingPongOnTrigger::Bind(Binder& bind) {
  TweenAnimationOnTrigger::Bind(bind);
  std::string forward = "outQuad", reverse = "outQuad";
  bind.Value("forwardEase", forward).Value("reverseEase", reverse);
  forwardEase = Easing::Named(forward);
  reverseEase = Easing::Named(reverse);
}

void TweenPingPongOnTrigger::PlayBlendedTweens() {
  if (!isBlended) blendValue = 1;
  if (blendValue <= 0) return;
  for (size_t i = 0; i < tweens.size(); i++) {
    TweenPlayer& tween = *tweens[i];
    tween.easing = isBackwards ? reverseEase : forwardEase;
    if (isBackwards) {
      // The way back isn't scaled: it keeps the end and duration that the tween has, even if this
      // blend differs.
      tween.PlayBackwards();
    } else {
      Scale(i);
      tween.Restart();
    }
    isBackwards = !isBackwards;
  }
}

void TweenWithCompleteParticlesAnimationOnTrigger::Bind(Binder& bind) {
  TweenAnimationOnTrigger::Bind(bind);
  particles = object().GetInChildren<Particles>();
}

void TweenWithCompleteParticlesAnimationOnTrigger::PlayBlendedTweens() {
  TweenAnimationOnTrigger::PlayBlendedTweens();
  // Read after the base class has scaled the duration: 0.3 in the layout with a blend of 1.5 gives
  // 0.45, so the burst comes after 0.9 seconds.
  After(2 * tweens.front()->duration, [this] { particles->Play(); });
}

void TweenAnimationEditDelay::Bind(Binder& bind) {
  bind.Value("increaseDelayBy", increaseDelayBy).Value("autokillValue", autokillValue);
  bind.Action("ApplyAdjustment", &TweenAnimationEditDelay::ApplyAdjustment);
  bind.Action("ApplyAutokill", &TweenAnimationEditDelay::ApplyAutokill);
}

void TweenAnimationEditDelay::ApplyAdjustment() {
  // Adds to the delay as it stands: applying 0.1 twice makes it 0.2 longer.
  for (const auto& child : object().Children())
    if (auto* tween = child->Get<TweenPlayer>()) tween->delay += increaseDelayBy;
}

void TweenAnimationEditDelay::ApplyAutokill() {
  for (const auto& child : object().Children())
    if (auto* tween = child->Get<TweenPlayer>()) tween->autoKill = autokillValue;
}

void ReparentTransformAnimationEvent::Bind(Binder& bind) {
  bind("detaches", targetToDetatch)("newParent", newParent);
  bind.Action("ReparentTransform", &ReparentTransformAnimationEvent::ReparentTransform);
}

void ReparentTransformAnimationEvent::ReparentTransform() { targetToDetatch->SetParent(*newParent); }
