/*
 * Treats the particle systems below an object as one effect. Bind gathers them, and colour,
 * playing, stopping, sorting and fading then go through that list, so Bind has to come before the
 * rest. The card variant also follows the height of its parent, and the fading variant stops the
 * effect while it tweens the opacity down.
 */
#include "ui/effects/ParticleHandler.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<BaseParticleHandler> base;
Registered<ParticleHandler> handler;
Registered<FadeOutParticles> fadeOut;
constexpr float designHeight = 500;  // of the card that the effects were drawn for
}  // namespace

void BaseParticleHandler::Bind(Binder&) {
  particleSystems.clear();
  for (Particles* system : object().GetAllInChildren<Particles>()) particleSystems.emplace_back(system);
}

void BaseParticleHandler::Recolour(const Color& colour) {
  for (const auto& system : particleSystems) {
    // Systems destroyed since Bind are passed over. The whole colour is replaced, alpha included,
    // so an earlier SetAlpha does not outlast this.
    if (system) system->startColor = colour;
  }
}

// Goes through the virtual overload for a colour, so a subclass that overrides that one is reached
// by album keys too.
void BaseParticleHandler::Recolour(const std::string& albumKey) { Recolour(ColourForAlbum(albumKey)); }

void BaseParticleHandler::Play() {
  for (const auto& system : particleSystems) {
    if (system) system->Play();
  }
}

void BaseParticleHandler::Stop() {
  for (const auto& system : particleSystems) {
    if (system) system->Stop();
  }
}

void ParticleHandler::Awake() {
  startingScale = object().rect.LocalScale();
  startingEmissionRates.clear();
  // The rates stand in the same order as the systems.
  for (const auto& system : particleSystems) startingEmissionRates.push_back(system->rate);
}

void ParticleHandler::Update() {
  const Object* parent = object().Parent();
  // Worked out from the starting scale at each update, so it doesn't add up: a parent 250 high
  // gives half the starting scale.
  if (!overrideParticleScaling && parent)
    object().rect.SetScale(startingScale * (parent->rect.Height() / designHeight));
}

void ParticleHandler::SetAlpha(float alpha) {
  for (const auto& system : particleSystems) {
    if (system) system->startColor.a = alpha;
  }
}

void ParticleHandler::SetParticleOrderInLayer(int value) {
  // SetSorting takes order and layer together, so both are kept and changing one sends the other
  // along unchanged.
  order = value;
  ApplySorting();
}

void ParticleHandler::SetParticleLayer(const std::string& value) {
  layer = value;
  ApplySorting();
}

void ParticleHandler::ApplySorting() {
  for (const auto& system : particleSystems) {
    if (system) system->SetSorting(order, layer);
  }
}

void FadeOutParticles::Bind(Binder& bind) {
  // Without the base version the list of systems would stay empty, and the fade would touch
  // nothing.
  BaseParticleHandler::Bind(bind);
  bind.Value("fadeSeconds", seconds);
}

void FadeOutParticles::BeginFadeOut() {
  Stop();
  for (const auto& system : particleSystems) TweenTo(system, Property::Opacity, 0, seconds);
}
