#include "crafting/reveal/VFXFusion.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<VFXFusion> registered;
}

void VFXFusion::Bind(Binder& bind) {
  bind("outlineImage", outlineImage)("cardMask", cardMask)("shineImage", shineImage);
  bind("sweepParticles", sweepParticles)("buildParticles", buildParticles);
  bind("sparkleParticles", sparkleParticles);
}

void VFXFusion::Reveal(Object& part, float amount) { part.rect.SetAnchors({0, 0}, {1, amount}); }

void VFXFusion::PlayEffect() {
  running.Stop();
  running = StartRoutine(Effect());
}

Routine VFXFusion::Effect() {
  const auto reveal = [this](const Ref<Object>& part, double seconds) {
    return TweenValue(this, 0.0f, 1.0f, seconds, [part](float amount) { Reveal(*part, amount); });
  };
  Reveal(*outlineImage, 0);
  Reveal(*cardMask, 0);
  Reveal(sweepParticles->object(), 0);
  shineImage->SetActive(false);
  buildParticles->Play();
  co_await reveal(outlineImage, outlineDuration);
  co_await Seconds(0.1);
  sweepParticles->Play();
  TweenValue(this, 0.0f, 1.0f, fuseDuration, [this](float height) {
    sweepParticles->object().rect.SetAnchors({0, height}, {1, height});
  });
  co_await reveal(cardMask, fuseDuration);
  sweepParticles->Stop();
  buildParticles->Stop();
  shineImage->SetActive(true);
  co_await TweenValue(this, -0.2f, 1.2f, shineDuration, [this](float height) {
    shineImage->rect.SetAnchors({0.5f, height}, {0.5f, height});
  });
  shineImage->SetActive(false);
  sparkleParticles->Play();
}
