#include "ui/effects/StarBurst.h"

#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"

namespace {
Registered<StarBurst> registered;
}

void StarBurst::Bind(Binder& bind) {
  BaseParticleHandler::Bind(bind);
  bind("rays", rays).Value("playsAtOnce", playsAtOnce).Value("staysLit", staysLit).Value("turns", turns);
  bind.Value("burstColor", startColour);
}

void StarBurst::Start() {
  if (playsAtOnce) Burst();
}

void StarBurst::Burst() {
  Play();
  KillTweens(rays);
  rays->object().rect.SetScale(0);
  Sequence show(rays);
  show.Append(TweenTo(rays, Property::Scale, 1, 0.6).Ease(Easing::OutBack));
  if (!staysLit) show.Interval(0.3).Append(TweenTo(rays, Property::Scale, 0, 0.4).Ease(Easing::InQuad));
  if (turns)
    TweenTo(rays, Property::RotationLongWay, 360, 24).Relative().Ease(Easing::Linear).Loops(Tween::Endless);
}

void StarBurst::FadeOut() {
  Stop();
  KillTweens(rays);
  TweenTo(rays, Property::Opacity, 0, 0.3).OnComplete([this] { object().SetActive(false); });
}

void StarBurst::Recolour(const Color& colour) {
  BaseParticleHandler::Recolour(colour);
  rays->color = colour.WithAlpha(rays->color.a);
}
