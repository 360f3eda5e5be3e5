#include "battle/view/effects/BattleEffect.h"

#include "account/Customer.h"
#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Theme.h"

namespace {

Registered<BattleEffect> registered;

constexpr float up = 90, down = -90;
constexpr BattleEffect::Look looks[] = {
    {"unlock", "Game/Lock/unlock", "good", 0.9f, 1.3f, 18, down, -1100, 0},
    {"hit", "Icons/Flame", "accent", 0.6f, 1.6f, 26, up, -700, 0},
};

}  // namespace

std::span<const BattleEffect::Look> BattleEffect::Looks() { return looks; }

void BattleEffect::Bind(Binder& bind) { bind("ring", ring)("icon", icon)("sparks", sparks); }

void BattleEffect::Play(std::string_view name, Object& on, const void* cause, Object* shaken) {
  const Customer* customer = Customer::Instance();
  if (customer && !customer->vfxEnabled) return;
  const auto* look = std::ranges::find(looks, name, &Look::name);
  for (const auto& child : on.Children()) {
    const auto* shown = child->Get<BattleEffect>();
    if (!shown || child->name != name) continue;
    if (cause && shown->cause == cause) return;
    child->Destroy();
  }
  auto& effect = Templates::Create<BattleEffect>("Battle/Effect", on);
  effect.object().name = name;
  effect.cause = cause;
  // As large as what it lies on, but never too small to be seen.
  constexpr float least = 0.35f;
  effect.object().rect.SetScale(std::max(on.rect.Width() / effect.object().rect.Width(), least));
  effect.Show(*look);
  if (shaken && look->jolt > 0)
    Shake(shaken, Property::AnchoredPosition, {look->jolt, look->jolt, 0}, 0.4, 24)
        .OnComplete([shaken = Ref(*shaken)] {
          shaken->rect.SetAnchoredPosition({0, 0});
        });
}

void BattleEffect::Show(const Look& look) {
  const Color colour = Theme::Get().ColorOf(look.colour);
  ring->shape.border = Fill::Plain(colour);
  ring->object().rect.SetScale(look.ringFrom);
  icon->SetSprite(look.icon);
  if (std::string_view(look.icon).starts_with("Icons/")) icon->color = colour;  // those are white
  icon->object().rect.SetScale(0.2f);
  sparks->startColor = colour;
  sparks->burst = look.sparks;
  sparks->direction = look.direction;
  sparks->gravity = {0, look.gravity};
  sparks->Play();
  Sequence(this)
      .Append(TweenTo(icon->object(), Property::Scale, 1, 0.3).Ease(Easing::OutBack))
      .Join(TweenTo(ring->object(), Property::Scale, look.ringTo, 0.5).Ease(Easing::OutCubic))
      .Interval(0.15)
      .Append(TweenTo(*icon, Property::Opacity, 0, 0.3))
      .Join(TweenTo(*ring, Property::Opacity, 0, 0.3))
      .Interval(0.3)
      .Call([this] { object().Destroy(); });
}
