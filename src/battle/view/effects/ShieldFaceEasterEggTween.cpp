/*
 * Plays one fixed sequence that swells, tilts, straightens and shrinks a shield, started from
 * Start or through the bound PlayTweens action. The canvas is raised while the sequence runs.
 * ResetPosition undoes this and the transforms, both at the end and when the component is
 * disabled.
 */
#include "battle/view/effects/ShieldFaceEasterEggTween.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ShieldFaceEasterEggTween> registered;
constexpr double scaleUpTime = 0.4, straightenUpTime = 0.5, pauseTime = 0.5;
constexpr float targetScale = 2.5f, textScale = 0.4f;
constexpr float maxRotation = 15;  // about each axis
}  // namespace

void ShieldFaceEasterEggTween::Bind(Binder& bind) {
  bind("shieldImage", shieldImage)("shieldContainer", shieldContainer)
      .Optional("textContainer", textContainer);
  bind.Value("playOnAwake", playOnAwake);
  bind.Action("PlayTweens", &ShieldFaceEasterEggTween::PlayTweens);
  canvas = object().GetOrAdd<Canvas>();
}

void ShieldFaceEasterEggTween::Start() {
  if (playOnAwake) PlayTweens();
}

void ShieldFaceEasterEggTween::PlayTweens() {
  // A second press during the sequence is ignored, so two sets of steps never pull at the same
  // parts.
  if (playing.Alive()) return;
  canvas->SetSorting(1);
  // The way back begins at 0.4 + 0.5 + 0.5 = 1.4 seconds, half a second after the shield is
  // straight, and the whole ends at 1.8.
  const double back = scaleUpTime + straightenUpTime + pauseTime;
  Sequence steps(this);
  steps.Insert(0, TweenTo(shieldContainer, Property::Scale, targetScale, scaleUpTime).Ease(Easing::OutSine))
      .Insert(0, TweenTo(shieldImage, Property::RotationLongWay,
                         TurnValue{maxRotation, maxRotation, maxRotation}, scaleUpTime)
                     .Ease(Easing::InSine))
      .Insert(scaleUpTime,
              TweenTo(shieldImage, Property::RotationLongWay, 0, straightenUpTime).Ease(Easing::OutBounce))
      .Insert(back, TweenTo(shieldContainer, Property::Scale, 1, scaleUpTime).Ease(Easing::InSine));
  if (textContainer)
    steps.Insert(0, TweenTo(textContainer, Property::Scale, textScale, scaleUpTime).Ease(Easing::InSine))
        .Insert(back, TweenTo(textContainer, Property::Scale, 1, scaleUpTime).Ease(Easing::OutSine));
  steps.OnComplete([this] { ResetPosition(); });
  playing = steps;
}

void ShieldFaceEasterEggTween::ResetPosition() {
  canvas->FollowTree();
  shieldImage->rect.SetRotation({});
  shieldContainer->rect.SetScale(1);
  if (textContainer) textContainer->rect.SetScale(1);
}

void ShieldFaceEasterEggTween::OnDisable() {
  // Killed first, so that no tween moves the parts after the reset.
  playing.Kill();
  ResetPosition();
}
