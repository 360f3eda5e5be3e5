#include "battle/view/effects/ReticleAnimation.h"

#include "engine/core/Object.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<ReticleAnimation> animation;
Registered<ReticleCrosshairController> controller;

struct Changes {
  bool scale, turn, fade;
};
constexpr Changes changes[] = {  // by ReticleAnimationType
    {true, false, false}, {false, true, false}, {false, false, true}, {true, false, true},
    {false, true, true},  {true, true, false},  {true, true, true},   {true, false, true}};
}  // namespace

void ReticleAnimation::Bind(Binder& bind) {
  std::vector<Ref<Image>> images;
  std::vector<std::string> kinds, eases;
  std::vector<float> times, baseValues, targetValues, secondaryBaseValues, secondaryTargetValues, fadeInTimes;
  bind("ring", images).Value("kinds", kinds).Value("times", times).Value("eases", eases);
  bind.Value("baseValues", baseValues).Value("targetValues", targetValues);
  bind.Value("secondaryBaseValues", secondaryBaseValues)
      .Value("secondaryTargetValues", secondaryTargetValues);
  bind.Value("fadeInTimes", fadeInTimes).Value("delay", delay);
  bind.Value("hiddenColor", hiddenColor).Value("defaultColor", defaultColor);
  for (const size_t count : {kinds.size(), eases.size(), times.size(), baseValues.size(), targetValues.size(),
                             secondaryBaseValues.size(), secondaryTargetValues.size(), fadeInTimes.size()})
    if (count != images.size()) throw std::runtime_error("a reticle needs one of each value for every ring");
  rings.clear();
  for (size_t i = 0; i < images.size(); i++) {
    const int kind = Binder::Choose("kinds", kinds[i],
                                    {"scale", "rotate", "fade", "scaleFade", "rotateFade", "scaleRotate",
                                     "scaleRotateFade", "fadeScaleFade"});
    rings.push_back({images[i], static_cast<ReticleAnimationType>(kind), times[i], Easing::Named(eases[i]),
                     baseValues[i], targetValues[i], secondaryBaseValues[i], secondaryTargetValues[i],
                     fadeInTimes[i]});
  }
}

void ReticleAnimation::ResetAnimation() {
  for (const Ring& ring : rings) {
    const Changes& change = changes[static_cast<size_t>(ring.kind)];
    if (change.scale) ring.image->object().rect.SetScale(ring.base);
    if (change.turn) ring.image->object().rect.SetAngle(change.scale ? ring.secondaryBase : ring.base);
    ring.image->color = change.fade ? hiddenColor : defaultColor;
  }
}

void ReticleAnimation::PlayRing(const Ring& ring, bool forward) {
  const Changes& change = changes[static_cast<size_t>(ring.kind)];
  const float value = forward ? ring.target : ring.base;
  if (change.scale) TweenTo(ring.image, Property::Scale, value, ring.time).Ease(ring.ease);
  if (change.turn) {
    const float angle = !change.scale ? value : forward ? ring.secondaryTarget : ring.secondaryBase;
    TweenTo(ring.image, Property::Rotation, angle, ring.time).Ease(ring.ease);
  }
  if (!change.fade) return;
  // One that vanishes again is only there while it moves, whichever way that is.
  const bool vanishes = ring.kind == ReticleAnimationType::FadeScaleFade;
  const float seconds = ring.kind == ReticleAnimationType::Fade ? ring.time : ring.fadeInTime;
  if (forward || vanishes) TweenTo(ring.image, Property::Color, defaultColor, seconds).Ease(ring.ease);
  if (!forward || vanishes)
    TweenTo(ring.image, Property::Color, hiddenColor, seconds).Delay(ring.time - seconds).Ease(ring.ease);
}

void ReticleAnimation::PlayTargetAnimation(bool willPlayFullThenDestroy) {
  ResetAnimation();
  willPlayFullAndThenDestroy |= willPlayFullThenDestroy;
  StartRoutine(Assemble());
}

void ReticleAnimation::PlayTargetAnimationInReverse() { StartRoutine(TakeApart()); }

Routine ReticleAnimation::Assemble() {
  for (const Ring& ring : rings) {
    PlayRing(ring, true);
    co_await Seconds(delay);
  }
  if (!willPlayFullAndThenDestroy) co_return;
  co_await Seconds(rings.back().time);
  co_await NextFrame();
  PlayTargetAnimationInReverse();
}

Routine ReticleAnimation::TakeApart() {
  for (size_t i = rings.size(); i-- > 0;) {
    PlayRing(rings[i], false);
    co_await Seconds(delay);
  }
  if (!willPlayFullAndThenDestroy) co_return;
  co_await Seconds(rings.back().time);
  co_await NextFrame();
  object().Destroy();
}

std::string ReticleCrosshairController::SelectReticleFromAlbumKey(const std::string& albumKey) {
  constexpr std::string_view own[] = {"LOL", "SEA", "PAL", "EXP", "SCI", "ARTS"};
  return "Game/Reticles/" + (std::ranges::find(own, albumKey) == std::end(own) ? "Other" : albumKey);
}

void ReticleCrosshairController::SpawnAndPlayReticle(const std::string& albumKey, Object& targetParent,
                                                     const Object& source) {
  auto& reticle = Templates::Create<ReticleAnimation>(SelectReticleFromAlbumKey(albumKey), targetParent);
  reticle.object().rect.SetPosition(source.rect.Position());
  reticle.PlayTargetAnimation(true);
  TweenTo(reticle, Property::Position, targetParent.rect.Position(), 0.7).Ease(Easing::InSine);
}
