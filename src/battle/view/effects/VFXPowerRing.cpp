#include "battle/view/effects/VFXPowerRing.h"

#include "account/Customer.h"
#include "battle/view/effects/VFX_BaseLaserLine.h"
#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"

namespace {
Registered<VFXPowerRing> registered;

using enum VFXPowerRing::PowerEnergyRingType;
constexpr VFXPowerRing::Look looks[] = {
    {"VFXPlayerPowerRingWithIconPositive", Power, "good", "info", false, false},
    {"VFXOpponentPowerRingWithIconPositive", Power, "good", "danger", false, false},
    {"VFXPlayerPowerRingWithIconNegative", Power, "danger", "info", true, false},
    {"VFXOpponentPowerRingWithIconNegative", Power, "danger", "danger", true, false},
    {"VFXEnergyRingWithIconPositive", Energy, "energy", "ink", false, false},
    {"VFXEnergyRingWithIconNegative", Energy, "danger", "energy", true, false},
    {"VFXPowerRingParticlesToPowerVersion", Power, "power", "ink", false, true},
};

// Where the pieces of a ring fly, in sizes of the ring: from the top clockwise.
constexpr Vec2 flights[] = {{1, 0.1f},   {1, 0.5f}, {1, 0},     {1, -0.5f},
                            {-1, -0.5f}, {-1, 0},   {-1, 0.5f}, {-1, 1}};
}  // namespace

std::span<const VFXPowerRing::Look> VFXPowerRing::Looks() { return looks; }

const char* VFXPowerRing::LookFor(bool isPower, bool isPositive, bool isOpponents) {
  const int index = isPower ? (isPositive ? 0 : 2) + (isOpponents ? 1 : 0) : isPositive ? 4 : 5;
  return looks[index].name;
}

void VFXPowerRing::Bind(Binder& bind) {
  bind("ring", ring)("powerIcon", powerIcon)("ringGraphic", ringGraphic)("rim", rim);
  bind("body", canvasGroup)("emitParticles", emitParticles)("shatterPiece", shatterPieces);
}

// --- One ring for each cause ---

bool VFXPowerRing::IsSameOriginUnder(const Object& parent, const Look& look, const GameAgent* origin) {
  for (const auto& child : parent.Children()) {
    const auto* other = child->Get<VFXPowerRing>();
    if (!other || other->isLeaving) continue;
    if (other->originAgent != origin) return false;
    if (other->look->ringType == look.ringType) return true;
  }
  return false;
}

void VFXPowerRing::Play(std::string_view name, Object& parent, const GameAgent* origin, float baseScale,
                        Object* iconMovementTarget) {
  const Customer* customer = Customer::Instance();
  if (customer && !customer->vfxEnabled) return;
  const Look& look = *std::ranges::find(looks, name, &Look::name);
  if (IsSameOriginUnder(parent, look, origin)) return;
  for (const auto& child : parent.Children())
    if (auto* other = child->Get<VFXPowerRing>()) other->QuickFadeOut();
  auto& made = Templates::Create<VFXPowerRing>("Game/VFXPowerRing", parent);
  made.originAgent = origin;
  made.SetLook(look);
  constexpr float aroundCounter = 0.55f;  // those are smaller than cards
  made.SetBaseScale(iconMovementTarget ? baseScale : baseScale * aroundCounter);
  made.powerIcon->SetActive(!parent.Get<Text>());  // it would hide the number
  made.BeginAnimationForCard(iconMovementTarget, look.shatters && iconMovementTarget ? 1.6 : 1.5);
}

void VFXPowerRing::SetLook(const Look& newLook) {
  look = &newLook;
  Recolour(Theme::Get().ColorOf(look->colour));
  rim->color = Theme::Get().ColorOf(look->rim);
  powerIcon->Get<Image>()->SetSprite(look->ringType == Power ? "Text/power" : "Text/energy");
  ring->rect.SetScale(0);
  powerIcon->rect.SetScale(0);
}

void VFXPowerRing::Recolour(const Color& colour) {
  ringGraphic->color = colour;
  emitParticles->startColor = colour;
  for (const auto& piece : shatterPieces) piece->color = colour;
}

// --- Its course ---

void VFXPowerRing::BeginAnimation(AlbumsData::Album album, double animationSpeed) {
  const Color colour = AlbumsData::GetColourForAlbum(album);
  Recolour(colour);
  powerIcon->Get<Image>()->color = colour;
  Grow(look->ignoresBaseScale ? 1 : baseScale, animationSpeed, 0);
}

void VFXPowerRing::BeginAnimationForCard(Object* iconMovementTarget, double animationSpeed) {
  iconTarget = iconMovementTarget;
  const Customer* customer = Customer::Instance();
  // The beam comes first.
  const bool waits = customer && customer->targetingLineEnabled;
  const double delay = waits ? VFX_BaseLaserLine::GetTargetingLineAnimationTime() : 0;
  look->shatters ? Shatter(animationSpeed / 3, delay) : Grow(baseScale, animationSpeed, delay);
}

void VFXPowerRing::Grow(float scale, double animationSpeed, double delay) {
  const double third = animationSpeed / 3;
  TweenTo(powerIcon, Property::Scale, scale, 2 * third).Delay(delay).Ease(Easing::OutBack);
  TweenTo(ring, Property::Scale, scale, 2 * third)
      .Delay(delay)
      .Ease(Easing::OutBack)
      .OnComplete([this, third] { Burst(third); });
}

void VFXPowerRing::Burst(double seconds) {
  emitParticles->Play();
  if (iconTarget) {
    TweenTo(powerIcon, Property::Position, iconTarget->rect.WorldRect().Center(), seconds);
    TweenTo(powerIcon, Property::RotationLongWay, 360, seconds).Relative();
  }
  TweenTo(powerIcon, Property::Scale, iconTarget ? baseScale / 2 : 0, seconds).Ease(Easing::InSine);
  TweenTo(ring, Property::Scale, 0, seconds).Ease(Easing::InSine).OnComplete([this] { object().Destroy(); });
}

void VFXPowerRing::Shatter(double third, double delay) {
  TweenTo(powerIcon, Property::Scale, baseScale, third).Delay(delay).Ease(Easing::OutSine);
  Sequence(ring)
      .Interval(delay)
      .Append(TweenTo(ring, Property::Scale, baseScale, third).Ease(Easing::OutSine))
      .Call([this] { emitParticles->Play(); })
      .Append(TweenTo(canvasGroup, Property::Opacity, 0, third))
      .Join(TweenTo(ring, Property::Scale, 1.5f * baseScale, third).Ease(Easing::InSine))
      .Interval(third)
      .Call([this] { object().Destroy(); });
  for (size_t i = 0; i < shatterPieces.size(); i++) {
    Object& piece = shatterPieces[i]->object();
    piece.rect.SetScale(0);
    const Vec2 way = flights[i % std::size(flights)] * (ring->rect.Width() / 2 * baseScale);
    const Vec2 place = piece.rect.AnchoredPosition() * baseScale;
    piece.rect.SetAnchoredPosition(place);
    TweenTo(piece, Property::Scale, baseScale, third).Delay(delay).Ease(Easing::OutSine);
    TweenTo(piece, Property::Scale, 1.5f * baseScale, third).Delay(delay + third).Ease(Easing::Linear);
    TweenTo(piece, Property::AnchoredPosition, place + way, 2 * third).Delay(delay + third);
    TweenTo(piece, Property::RotationLongWay, 36, 2 * third).Relative().Delay(delay + third);
    TweenTo(shatterPieces[i], Property::Opacity, 0, third).Delay(delay + 2 * third);
  }
}

void VFXPowerRing::QuickFadeOut() {
  if (std::exchange(isLeaving, true)) return;
  TweenTo(object().GetOrAdd<CanvasGroup>(), Property::Opacity, 0, 0.3);
}
