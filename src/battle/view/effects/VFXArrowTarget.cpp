/*
 * Fly creates an arrow, dresses it in one of the looks and lets a linear tween run animProgress
 * from 0 to 1. Place derives position, angle, size and shadow from that number in each Update. At
 * the end AnimationImpact removes the arrow and calls impact.
 */
#include "battle/view/effects/VFXArrowTarget.h"

#include <cmath>

#include "account/Customer.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Theme.h"

namespace {
Registered<VFXArrowTarget> registered;

constexpr VFXArrowTarget::Look looks[] = {
    {"VFX_ArrowTarget", "Effects/Arrow", "danger", 0, true},
    {"VFX_FireballTarget", "Effects/Fireball", "ink", 70, false},
};
constexpr double animDuration = 0.6;
constexpr float tailBehind = 0.25f;  // of the way
}  // namespace

std::span<const VFXArrowTarget::Look> VFXArrowTarget::Looks() { return looks; }

void VFXArrowTarget::Bind(Binder& bind) {
  bind("head", head)("arrowHeadImage", arrowHeadImage)("targetParticles", targetParticles)("trail", trail);
  bind("arrowHeadDropShadow", arrowHeadDropShadow);
}

void VFXArrowTarget::Fly(std::string_view name, Object& origin, Object& to, std::function<void()> impact) {
  const Customer* customer = Customer::Instance();
  if (customer && !customer->vfxEnabled) {
    // Here impact runs before Fly returns, otherwise only after the flight: a caller has to be
    // ready for both.
    if (impact) impact();
    return;
  }
  const Look& look = *std::ranges::find(looks, name, &Look::name);
  auto& arrow = Templates::Create<VFXArrowTarget>("Game/VFX_ArrowTarget", origin);
  const Color colour = Theme::Get().ColorOf(look.colour);
  arrow.arrowHeadImage->SetSprite(look.picture);
  arrow.arrowHeadDropShadow->SetSprite(look.picture);
  arrow.arrowHeadDropShadow->object().SetActive(look.hasShadow);
  arrow.SetArrowColor(colour);
  arrow.targetParticles->color = colour;
  arrow.trail->rate = look.sparks;
  arrow.target = to;
  arrow.impact = std::move(impact);
  // Puts the parts in place now instead of at the first Update; target has to be set before.
  arrow.Place();
  TweenTo(arrow, &VFXArrowTarget::animProgress, 1, animDuration)
      .Ease(Easing::Linear)
      .OnComplete([flying = &arrow] { flying->AnimationImpact(); });
}

void VFXArrowTarget::Update() { Place(); }

void VFXArrowTarget::Place() {
  const Vec2 here = object().rect.Position().Flat();
  // Without a target any more, the last targetPos stays and the arrow flies on to there.
  if (target) targetPos = target->rect.WorldRect().Center() - here;
  const Vec2 tail = targetPos * std::max(0.0f, animProgress - tailBehind);
  // The 0.01 gives the head a direction at the start, when head and tail would otherwise both be
  // at zero.
  const Vec2 way = targetPos * std::max(animProgress, 0.01f) - tail;
  head->rect.SetPosition(here + targetPos * animProgress);
  // Zero is straight up, as the pictures point; a way straight to the right gives -90.
  head->rect.SetAngle(-std::atan2(way.x, way.y) * 180 / std::numbers::pi_v<float>);
  // At a progress of 0.25 the height is 0.5, so the scale is 1.25 and the shadow's distance 16.
  const float height = std::clamp(1 - std::abs(2 * animProgress - 1), 0.0f, 1.0f);  // highest half-way
  head->rect.SetScale(1 + 0.5f * height);
  PlaceDropShadow(height);
  targetParticles->object().rect.SetPosition(here + targetPos);
}

// To the right and below, however the head is turned.
void VFXArrowTarget::PlaceDropShadow(float height) {
  const float distance = 8 + 16 * height;
  arrowHeadDropShadow->object().rect.SetPosition(head->rect.Position().Flat() + Vec2{distance, -distance});
}

void VFXArrowTarget::AnimationImpact() {
  object().Destroy();
  if (impact) impact();
}
