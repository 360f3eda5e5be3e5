#include "battle/view/effects/CardTint.h"

#include <cmath>

#include "account/Customer.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Theme.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<CardTint> registered;

constexpr CardTint::Look looks[] = {
    {"VFXPositive", "good", 1.6f, 1.3, 0, false},
    {"VFXNegative", "danger", -1.6f, 1.3, 0.5f, false},
    {"VFX_TestBoost", nullptr, 2.2f, 1.4, 0, true},
};
const Easing opacityOverTime = Easing::Curve({{0, 0}, {0.2f, 1}, {0.65f, 1}, {1, 0}});
constexpr float arrowDistance = 154;  // in the picture, which repeats
}  // namespace

std::span<const CardTint::Look> CardTint::Looks() { return looks; }

void CardTint::Bind(Binder& bind) {
  BaseParticleHandler::Bind(bind);
  bind("arrowImage", arrowImage)("tintImage", tintImage);
  bind("orbit1", orbit1)("orbit2", orbit2)("edgeGlow", edgeGlow);
}

void CardTint::Play(std::string_view name, Object& layer, const std::string& albumCode, float boostValue) {
  const Customer* customer = Customer::Instance();
  if (customer && !customer->vfxEnabled) return;
  for (const auto& child : layer.Children())
    if (child->name == name) child->Destroy();
  const Look& look = *std::ranges::find(looks, name, &Look::name);
  auto& tint = Templates::Create<CardTint>("Game/CardTint", layer);
  tint.object().name = name;
  tint.SetIntensity(boostValue);
  if (look.hasIntensity) Sounds::Play(boostValue >= 50 ? "Big Boost" : "Boost", 0.7f);
  tint.PlayEffect(look, look.colour ? Theme::Get().ColorOf(look.colour) : ColourForAlbum(albumCode));
}

void CardTint::SetIntensity(float boostValue) {
  orbit1->object().SetActive(boostValue >= 25);
  orbit2->object().SetActive(boostValue >= 50);
  edgeGlow->object().SetActive(boostValue >= 50);
}

void CardTint::PlayEffect(const Look& look, const Color& colour) {
  const Color bright = Mix(colour, Color::White(), 0.35f);
  Recolour(bright);
  Object& arrows = arrowImage->object();
  arrows.rect.SetScale({1, look.speed < 0 ? -1.0f : 1.0f, 1});
  const auto show = [this, &look, &arrows, colour, bright](float time) {
    const float opacity = opacityOverTime(time);
    arrowImage->color = bright.WithAlpha(opacity);
    tintImage->color = colour.WithAlpha(opacity * look.tint);
    const float way = look.speed * static_cast<float>(look.duration) * time;
    arrows.rect.SetAnchoredPosition({0, (way - std::floor(way) - 0.5f) * arrowDistance});
  };
  show(0);
  BaseParticleHandler::Play();
  TweenValue(this, 0.0f, 1, look.duration, show).Ease(Easing::Linear).OnComplete([this] {
    object().Destroy();
  });
}
