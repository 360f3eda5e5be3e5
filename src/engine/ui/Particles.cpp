#include "engine/ui/Particles.h"

#include <numbers>

#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Sprites.h"

namespace {
float Between(Random& random, const Particles::Range& range) {
  return static_cast<float>(random.Between(range.least, range.most));
}

void BindRange(Binder& bind, const char* name, Particles::Range& range) {
  Vec2 ends{range.least, range.most};
  bind.Value(name, ends);
  range = {ends.x, ends.y};
}

// White, fading towards the rim.
const TexturePtr& SoftDot() {
  static const TexturePtr dot = [] {
    constexpr int side = 32;
    TexturePtr texture = Texture::Create(side, side);
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        const float away = Vec2{x + 0.5f - side / 2, y + 0.5f - side / 2}.Length() / (side / 2);
        const float light = std::max(0.0f, 1 - away);
        texture->At(x, y) = Color::White(light * light * (3 - 2 * light)).Premultiplied();
      }
    }
    texture->Changed();
    return texture;
  }();
  return dot;
}
}  // namespace

void Particles::Bind(Binder& bind) {
  Graphic::Bind(bind);
  bind.Value("src", spriteName).Value("rate", rate).Value("burst", burst).Value("duration", duration);
  BindRange(bind, "life", life);
  BindRange(bind, "speed", speed);
  BindRange(bind, "particleSize", size);
  bind.Value("direction", direction).Value("spread", spread).Value("gravity", gravity);
  bind.Value("sizes", sizes).Value("colors", colors).Value("glows", glows).Value("playsAtOnce", playsAtOnce);
}

void Particles::OnEnable() {
  if (playsAtOnce) Play();
}

void Particles::OnDisable() {
  playing = false;
  Clear();
}

void Particles::Play() {
  playing = true;
  played = owed = 0;
  for (int i = 0; i < burst; ++i) Emit();
}

void Particles::Stop() { playing = false; }

void Particles::Clear() { particles.clear(); }

void Particles::SetSorting(int order, const std::string& layer) {
  object().GetOrAdd<Canvas>().SetSorting(order, layer);
}

void Particles::Emit() {
  const Rect area = object().rect.LocalRect();
  const float angle =
      (direction + spread * static_cast<float>(random.Fraction() - 0.5)) * std::numbers::pi_v<float> / 180;
  particles.push_back({.place = {area.x + area.width * static_cast<float>(random.Fraction()),
                                 area.y + area.height * static_cast<float>(random.Fraction())},
                       .speed = Vec2{std::cos(angle), std::sin(angle)} * Between(random, speed),
                       .age = 0,
                       .life = std::max(Between(random, life), 0.01f),
                       .size = Between(random, size),
                       .color = startColor});
}

void Particles::Update() {
  const auto seconds = static_cast<float>(world().clock.delta);
  for (Particle& one : particles) {
    one.age += seconds;
    one.speed += gravity * seconds;
    one.place += one.speed * seconds;
  }
  std::erase_if(particles, [](const Particle& one) { return one.age >= one.life; });
  if (!playing) return;
  played += seconds;
  // After a long pause there is no crowd to make up for it.
  owed = std::min(owed + rate * seconds, rate * std::min(life.most, 1.0f) + 1);
  for (; owed >= 1; --owed) Emit();
  if (duration > 0 && played >= duration) playing = false;
}

Rect Particles::DrawnArea() const {
  if (particles.empty()) return {};
  Vec2 low = particles[0].place, high = low;
  for (const Particle& one : particles) {
    low = {std::min(low.x, one.place.x), std::min(low.y, one.place.y)};
    high = {std::max(high.x, one.place.x), std::max(high.y, one.place.y)};
  }
  const float largest = sizes.empty() ? 1 : *std::max_element(sizes.begin(), sizes.end());
  return Rect{low.x, -high.y, high.x - low.x, high.y - low.y}.Grown(std::max(size.most * largest, 1.0f));
}

TexturePtr Particles::Picture(const DrawContext& context) const {
  if (spriteName.empty()) return SoftDot();
  auto& sprites = world().Get<Sprites>();
  const float side = std::ceil(size.most * context.pixels);
  return sprites.Load(*sprites.Find(spriteName), {side, side});
}

void Particles::Draw(DrawContext& context) {
  std::vector<Quad> quads;
  quads.reserve(particles.size());
  for (const Particle& one : particles) {
    const float part = one.age / one.life;
    const float side = one.size * Along(sizes, part, 1.0f);
    Quad quad{.rect = {one.place.x - side / 2, -one.place.y - side / 2, side, side}};
    quad.SetColor(one.color * color * Along(colors, part, Color::White()));
    quads.push_back(quad);
  }
  Paint paint = MakePaint(context, Picture(context));
  if (glows) paint.blend = Blend::Additive;
  context.list.AddQuads(paint, quads);
}
