#include "cards/views/CardFoil.h"

#include <cmath>

#include "cards/views/FoilPicture.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<CardFoil> registered;

}  // namespace

void CardFoil::Show(CardRarityTier newTier) {
  tier = newTier;
  moving = nullptr;
}

void CardFoil::Bind(Binder& bind) {
  Graphic::Bind(bind);
  bind.Value("glints", glints);
}

void CardFoil::OnEnable() {
  if (!glints) return;
  constexpr double pause = 4.5, seconds = 1.6;
  constexpr float away = 1.1f;  // where it leaves the card, to come in again from the other side
  next = Every(1.2, pause, [this] {
    if (!FoilPicture::HasPattern(tier)) return;
    wandering = TweenValue(this, 0.0f, 2 * away, seconds,
                           [this](float way) { glint = way < away ? way : way - 2 * away; });
    wandering.Ease(Easing::InOutSine);
  });
}

void CardFoil::OnDisable() {
  next.Cancel();
  wandering.Kill();
  glint = 0;
}

void CardFoil::Draw(DrawContext& context) {
  const Vec3 normal = object().rect.WorldRotation() * Vec3{0, 0, 1};
  const float shade = 0.5f * (1 - std::abs(normal.z));
  Quad quad{.rect = DrawRect()};
  if (shade > 0.002f) {
    quad.SetColor(Color::Black(shade));
    context.list.AddQuad(MakePaint(context), quad);
  }
  const TexturePtr picture = PictureAt(normal.x * 1.5f + normal.y + glint);
  if (!picture) return;
  Paint paint = MakePaint(context, picture);
  paint.blend = Blend::Additive;
  quad.SetColor(Color::White());
  context.list.AddQuad(paint, quad);
}

TexturePtr CardFoil::PictureAt(float light) {
  if (light == 0) {
    moving = nullptr;
    return FoilPicture::Resting(tier);
  }
  // What moves needs no fine detail.
  if (!moving || light != movingLight)
    moving = FoilPicture::Paint(tier, light, FoilPicture::HasPattern(tier) ? 260 : 65);
  movingLight = light;
  return moving;
}
