/*
 * Fly creates an orb, and BeginAnimation runs two things side by side: the scale of the orb part
 * and the movement of the whole object. Plain energy ends with the flight, while a bubble goes
 * through BurstBubble first. Both end in Finish, which destroys the object and calls arrived.
 */
#include "battle/view/effects/VFXEnergyOrb.h"

#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<VFXEnergyOrb> registered;
}

void VFXEnergyOrb::Bind(Binder& bind) { bind("orb", orb)("bubble", bubble)("battery", battery); }

void VFXEnergyOrb::Fly(Object& from, Object& to, bool asBubble, std::function<void()> arrived) {
  const Customer* customer = Customer::Instance();
  if (customer && !customer->vfxEnabled) {
    if (arrived) arrived();
    return;
  }
  auto& flying = Templates::Create<VFXEnergyOrb>("Game/VFXEnergyOrb", from);
  flying.arrived = std::move(arrived);
  // The centre is taken once, so the orb doesn't follow a target that moves. The last argument is
  // a duration in seconds: a larger one is slower.
  flying.BeginAnimation(to.rect.WorldRect().Center(), asBubble, 1);
}

void VFXEnergyOrb::BeginAnimation(Vec2 target, bool asBubble, double animationSpeed) {
  bubble->SetActive(asBubble);
  orb->rect.SetScale(0);
  TweenTo(orb, Property::Scale, 1, animationSpeed / 3).Ease(Easing::OutBack).OnComplete([=, this] {
    Tween leaving = TweenTo(orb, Property::Scale, asBubble ? 1.5f : 0, animationSpeed / 6);
    // A third to pop up, a half to wait and a sixth to leave make up the whole, so this ends as
    // the orb reaches its target.
    leaving.Delay(animationSpeed / 2).Ease(asBubble ? Easing::Linear : Easing::OutSine);
    leaving.OnComplete([this, asBubble] { asBubble ? BurstBubble() : Finish(); });
  });
  MoveToTarget(target, animationSpeed);
}

void VFXEnergyOrb::MoveToTarget(Vec2 target, double animationSpeed) {
  constexpr float nearer = 0.5f;  // in the middle of its hop
  TweenTo(this, Property::X, target.x, animationSpeed).Ease(Easing::InSine);
  TweenTo(this, Property::Y, target.y, animationSpeed).Ease(Easing::InSine);
  // Relative: the scale rises by 0.5 and falls back, each in half of the time.
  TweenTo(this, Property::Scale, nearer, animationSpeed / 2)
      .Relative()
      .Ease(Easing::OutSine)
      .Loops(2, Loop::ThereAndBack);
}

void VFXEnergyOrb::BurstBubble() {
  bubble->SetActive(false);
  TweenTo(battery, Property::RotationLongWay, TurnValue{100, 0, 0}, 0.5).Ease(Easing::InSine);
  // Finish hangs on this tween, so a bubble arrives half a second later than plain energy.
  TweenTo(battery, Property::Scale, 0, 0.5).Ease(Easing::Linear).OnComplete([this] { Finish(); });
}

void VFXEnergyOrb::Finish() {
  object().Destroy();
  if (arrived) arrived();
}
