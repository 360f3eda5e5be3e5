/*
 * Colours, reveals and pulses a border made of fill chains, together with the particles of the
 * base class. activeColor keeps the undarkened colour, from which SetDarkenedState derives what
 * Paint shows. UnmaskBorder hands over to the endless pulse when its reveal ends.
 */
#include "battle/view/effects/VFXAbilityActive.h"

#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<VFXAbilityActive> registered;
const Color darkenTintColor{0.5f, 0.5f, 0.5f, 0.5f};
}  // namespace

void VFXAbilityActive::Bind(Binder& bind) {
  ParticleHandler::Bind(bind);
  bind("side", sides)("border", border);
  bind.Value("fadeMinimumAlpha", fadeMinimumAlpha);
}

template <class Change>
void VFXAbilityActive::ForEachImage(Change change) {
  for (const auto& side : sides)
    for (const auto& image : side->images) change(*image);
}

void VFXAbilityActive::Paint(const Color& colour) {
  // The qualified call stays in the base class; a virtual one would come back through Recolour to
  // Paint without end.
  ParticleHandler::Recolour(colour);
  ForEachImage([&](Image& image) { image.color = colour; });
}

void VFXAbilityActive::Recolour(const Color& colour) {
  activeColor = colour;
  darkened = false;
  Paint(colour);
}

void VFXAbilityActive::SetDarkenedState(bool isDarkened) {
  // Stores the new state and leaves if nothing changed. The tint is applied to activeColor, not to
  // what is shown, so darkening can't add up.
  if (std::exchange(darkened, isDarkened) == isDarkened) return;
  Paint(isDarkened ? activeColor * darkenTintColor : activeColor);
}

void VFXAbilityActive::SetAlpha(float alpha) {
  ParticleHandler::SetAlpha(alpha);
  ForEachImage([&](Image& image) { image.color.a = alpha; });
}

Tween VFXAbilityActive::UnmaskBorder() {
  constexpr double unmaskTime = 0.7;
  // Stops an earlier pulse, which would go on changing the opacity set here.
  KillTweens(border);
  border->opacity = 1;
  const auto reveal = [this](float part) {
    for (const auto& side : sides) side->SetFillAmount(part);
  };
  reveal(0);
  return TweenValue(this, 0.0f, 1, unmaskTime, reveal).Ease(unmaskEase).OnComplete([this] {
    PulseBorderAlpha();
  });
}

void VFXAbilityActive::PulseBorderAlpha() {
  // One second to fadeMinimumAlpha and one back, until KillTweens ends it.
  TweenTo(border, Property::Opacity, fadeMinimumAlpha, 1).Loops(Tween::Endless, Loop::ThereAndBack);
}

void VFXAbilityActive::ScaleUpParticles(float scaleFactor, double animationTime) {
  for (const auto& system : particleSystems) TweenTo(system, Property::Scale, scaleFactor, animationTime);
}

void VFXAbilityActive::OnDisable() { KillTweens(border); }
