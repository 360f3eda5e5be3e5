#include "ui/effects/CollectingEffectController.h"

#include "engine/core/Binder.h"
#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Particles.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/ItemDisplayerV2.h"

namespace {
Registered<CollectingEffectController> registered;

// Out of the crowd, round a bend, and in.
Vec2 Bend(Vec2 from, Vec2 over, Vec2 to, float part) {
  const float left = 1 - part;
  return from * (left * left) + over * (2 * left * part) + to * (part * part);
}
}  // namespace

void CollectingEffectController::Bind(Binder& bind) {
  bind("item", itemTemplate).Optional("sparkle", sparkle).Optional("counter", displayer);
  bind.Value("emissionRate", emissionRate).Value("multiplier", multiplier).Value("sound", arrivalSound);
}

void CollectingEffectController::CollectItem(int quantity, bool suppressTextUpdate, double startDelay) {
  const auto flight = std::make_shared<Flight>(quantity, multiplier, suppressTextUpdate);
  for (int i = 0; i < quantity; ++i) After(startDelay + i * emissionRate, [this, flight] { Send(flight); });
}

void CollectingEffectController::Send(const std::shared_ptr<Flight>& flight) {
  Object& item = itemTemplate->Clone();
  item.SetActive(true);
  const Object& start = source ? *source : object();
  const Object& end = displayer ? (displayer->icon ? *displayer->icon : displayer->object()) : object();
  const Vec2 from = start.rect.Position().Flat();
  const float angle = static_cast<float>(Chance().Between(0, 6.28)),
              reach = static_cast<float>(Chance().Between(60, 190));
  const Vec2 burst = from + Vec2{std::cos(angle), std::sin(angle)} * reach;
  const Vec2 way = end.rect.Position().Flat() - burst;
  const Vec2 over =
      burst + way * 0.35f + Vec2{-way.y, way.x} * static_cast<float>(Chance().Between(-0.3, 0.3));

  item.rect.SetPosition(from);
  item.rect.SetScale(0.2f);
  Sequence(item)
      .Append(TweenTo(item, Property::Position, Vec3(burst), 0.28).Ease(Easing::OutCubic))
      .Join(TweenTo(item, Property::Scale, 1.15f, 0.28).Ease(Easing::OutBack))
      .Append(TweenValue(item, 0.0f, 1.0f, 0.5,
                         [&item, burst, over, target = Ref(end)](float part) {
                           if (target)
                             item.rect.SetPosition(Bend(burst, over, target->rect.Position().Flat(), part));
                         })
                  .Ease(Easing::InQuad))
      .Join(TweenTo(item, Property::Scale, 0.7f, 0.5).Ease(Easing::InQuad))
      .OnComplete([this, &item, flight] { Arrive(item, *flight); });
}

void CollectingEffectController::Arrive(Object& item, Flight& flight) {
  item.Destroy();
  if (displayer) flight.suppressTextUpdate ? displayer->Jump() : displayer->AddItem(flight.multiplier);
  if (sparkle) {
    sparkle->object().rect.SetPosition(item.rect.Position());
    sparkle->Play();
  }
  if (!arrivalSound.empty()) Sounds::Play(arrivalSound, 0.6f);
  if (--flight.left == 0) collectingEffectDelegate();
}
