#include "battle/view/effects/VFXAbilityActive.h"

#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<VFXAbilityActive> registered;
const Color darkenTintColor{0.5f, 0.5f, 0.5f, 0.5f};
}  // namespace

void VFXAbilityActive::Bind(Binder& bind) {
  ParticleHandler::Bind(bind);
  bind("border", maskFills)("border", border);
  bind.Value("fadeMinimumAlpha", fadeMinimumAlpha);
}

void VFXAbilityActive::Paint(const Color& colour) {
  ParticleHandler::Recolour(colour);
  for (const auto& image : maskFills->images) image->color = colour;
}

void VFXAbilityActive::Recolour(const Color& colour) {
  activeColor = colour;
  darkened = false;
  Paint(colour);
}

void VFXAbilityActive::SetDarkenedState(bool isDarkened) {
  if (std::exchange(darkened, isDarkened) == isDarkened) return;
  Paint(isDarkened ? activeColor * darkenTintColor : activeColor);
}

void VFXAbilityActive::SetAlpha(float alpha) {
  ParticleHandler::SetAlpha(alpha);
  for (const auto& image : maskFills->images) image->color.a = alpha;
}

Tween VFXAbilityActive::UnmaskBorder() {
  constexpr double unmaskTime = 0.7;
  KillTweens(border);
  border->opacity = 1;
  maskFills->SetStartFill();
  return TweenTo(maskFills, &MultipleImagesFill::GetFillAmount, &MultipleImagesFill::SetFillAmount, 1,
                 unmaskTime)
      .Ease(unmaskEase)
      .OnComplete([this] { PulseBorderAlpha(); });
}

void VFXAbilityActive::PulseBorderAlpha() {
  TweenTo(border, Property::Opacity, fadeMinimumAlpha, 1).Loops(Tween::Endless, Loop::ThereAndBack);
}

void VFXAbilityActive::ScaleUpParticles(float scaleFactor, double animationTime) {
  for (const auto& system : particleSystems) TweenTo(system, Property::Scale, scaleFactor, animationTime);
}

void VFXAbilityActive::OnDisable() { KillTweens(border); }
