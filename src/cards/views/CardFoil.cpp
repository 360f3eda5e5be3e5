#include "cards/views/CardFoil.h"

#include <cmath>
#include <map>

#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Sprites.h"

namespace {

Registered<CardFoil> registered;

struct Look {
  const char* pattern;         // of assets/sprites/Cards/Foil, repeated
  std::vector<Color> colours;  // in bands across the card
  float bands;                 // how often they repeat
  float glow, shine;           // everywhere; and in the light that wanders
};

const Look& LookOf(CardRarityTier tier) {
  const auto colours = [](std::initializer_list<const char*> hex) {
    std::vector<Color> made;
    for (const char* one : hex) made.push_back(Color::Hex(one));
    return made;
  };
  static const Look plain{nullptr, colours({"#FFFFFF"}), 1, 0, 0.35f};
  static const std::map<CardRarityTier, Look> looks = {
      {CardRarityTier::RARE, {"Lines", colours({"#BFE6FF", "#5AB8FF", "#FFFFFF"}), 1, 0.04f, 0.45f}},
      {CardRarityTier::EPIC, {"Facets", colours({"#FF8CF0", "#8C7CFF", "#6CE6FF"}), 1.5f, 0.10f, 0.5f}},
      {CardRarityTier::LEGENDARY,
       {"Stars", colours({"#FFE9A0", "#FFB83A", "#FFF8DC", "#FF9A5A"}), 1.5f, 0.16f, 0.6f}},
      {CardRarityTier::FUSION, {"Cells", colours({"#7CFFE0", "#3AC8FF", "#C8FF8C"}), 1.5f, 0.14f, 0.5f}},
      {CardRarityTier::ULTRAFUSION, {"Cells", colours({"#FFB06A", "#FF5A7A", "#FFE07A"}), 1.5f, 0.18f, 0.6f}},
      {CardRarityTier::MYTHIC,
       {"Stars", colours({"#FF7AA8", "#FFD27A", "#A8FF8C", "#6CF0FF", "#8C8CFF", "#F08CFF"}), 1.8f, 0.24f,
        0.6f}},
  };
  const auto found = looks.find(tier);
  return found == looks.end() ? plain : found->second;
}

// The colours as a ring.
Color Around(const std::vector<Color>& colours, float place) {
  const float along = (place - std::floor(place)) * static_cast<float>(colours.size());
  const auto first = static_cast<size_t>(along) % colours.size();
  return Mix(colours[first], colours[(first + 1) % colours.size()], along - std::floor(along));
}

constexpr int columns = 8, rows = 12;
constexpr Vec2 subject{0.5f, 0.38f};  // of the picture
constexpr float tile = 260;           // the pattern's size on a card of 650

// `light` is where the wandering light is, 0 for a card that faces the player.
Color LightAt(const Look& look, Vec2 part, float light) {
  const float across = part.x * 0.4f + part.y * 0.6f;
  const float distance = (across - 0.3f - light) / 0.2f;
  const float beside = (part - subject).Length() * 2;  // the subject itself stays clear
  const float room =
      look.pattern ? std::clamp(beside * beside * 1.6f, 0.12f, 1.0f) : std::min(1.0f, std::abs(light) * 4);
  const float strength = (look.glow + look.shine * std::exp(-distance * distance)) * room;
  return Around(look.colours, across * look.bands + light).WithAlpha(strength);
}

}  // namespace

void CardFoil::Show(CardRarityTier newTier) { tier = newTier; }

void CardFoil::Bind(Binder& bind) {
  Graphic::Bind(bind);
  bind.Value("glints", glints);
}

void CardFoil::OnEnable() {
  if (!glints) return;
  constexpr double pause = 4.5, seconds = 1.6;
  constexpr float away = 1.1f;  // where it leaves the card, to come in again from the other side
  next = Every(1.2, pause, [this] {
    if (!LookOf(tier).pattern) return;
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
  const Rect rect = DrawRect();
  const Look& look = LookOf(tier);
  const Vec3 normal = object().rect.WorldRotation() * Vec3{0, 0, 1};
  const float light = normal.x * 1.5f + normal.y + glint;
  if (rect.Empty() || (!look.pattern && light == 0)) return;
  const float shade = 0.5f * (1 - std::abs(normal.z));
  if (shade > 0.002f) {
    Quad quad{.rect = rect};
    quad.SetColor(Color::Black(shade));
    context.list.AddQuad(MakePaint(context), quad);
  }
  Paint paint = MakePaint(context, look.pattern ? Pattern(look.pattern) : nullptr);
  paint.blend = Blend::Additive;
  paint.repeat = true;
  std::vector<Vertex> vertices;
  for (int row = 0; row <= rows; ++row) {
    for (int column = 0; column <= columns; ++column) {
      const Vec2 part{static_cast<float>(column) / columns, static_cast<float>(row) / rows};
      vertices.push_back(
          {rect.Position() + part * rect.Size(), part * rect.Size() / tile, LightAt(look, part, light)});
    }
  }
  std::vector<uint32_t> triangles;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const auto corner = static_cast<uint32_t>(row * (columns + 1) + column);
      const uint32_t below = corner + columns + 1;
      triangles.insert(triangles.end(), {corner, corner + 1, below, corner + 1, below + 1, below});
    }
  }
  context.list.AddMesh(paint, vertices, triangles);
}

TexturePtr CardFoil::Pattern(const char* name) const {
  auto& sprites = world().Get<Sprites>();
  const Sprite* pattern = sprites.Find(std::string("Cards/Foil/") + name);
  return sprites.Load(*pattern, pattern->size);
}
