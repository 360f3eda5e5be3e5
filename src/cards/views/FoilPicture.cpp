#include "cards/views/FoilPicture.h"

#include <array>
#include <cmath>
#include <map>

#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/draw/Background.h"
#include "engine/draw/Color.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Spans.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Sprites.h"

namespace {

struct Look {
  const char* pattern;         // a sprite, repeated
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
      {CardRarityTier::RARE,
       {"Cards/Foil/Lines", colours({"#BFE6FF", "#5AB8FF", "#FFFFFF"}), 1, 0.04f, 0.45f}},
      {CardRarityTier::EPIC,
       {"Cards/Foil/Facets", colours({"#FF8CF0", "#8C7CFF", "#6CE6FF"}), 1.5f, 0.10f, 0.5f}},
      {CardRarityTier::LEGENDARY,
       {"Cards/Foil/Stars", colours({"#FFE9A0", "#FFB83A", "#FFF8DC", "#FF9A5A"}), 1.5f, 0.16f, 0.6f}},
      {CardRarityTier::FUSION,
       {"Cards/Foil/Cells", colours({"#7CFFE0", "#3AC8FF", "#C8FF8C"}), 1.5f, 0.14f, 0.5f}},
      {CardRarityTier::ULTRAFUSION,
       {"Cards/Foil/Cells", colours({"#FFB06A", "#FF5A7A", "#FFE07A"}), 1.5f, 0.18f, 0.6f}},
      {CardRarityTier::MYTHIC,
       {"Cards/Foil/Stars", colours({"#FF7AA8", "#FFD27A", "#A8FF8C", "#6CF0FF", "#8C8CFF", "#F08CFF"}), 1.8f,
        0.24f, 0.6f}},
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

constexpr Vec2 subject{0.5f, 0.38f};  // of the picture
constexpr float tilesAcross = 2.5f;   // of the pattern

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

// The light changes slowly over the card: it is worked out at the corners of a few cells.
constexpr int columns = 8, rows = 12;

// Premultiplied, from 0 to 255, for each pixel across the card.
struct LightRow {
  std::array<std::vector<float>, 4> channels;  // b, g, r, a

  LightRow(const Look& look, float down, float light, int width) {
    std::array<std::array<float, columns + 1>, 4> corners;
    for (int column = 0; column <= columns; ++column) {
      const Color at = LightAt(look, {static_cast<float>(column) / columns, down}, light);
      const float alpha = at.a * 255;
      const std::array values{at.b * alpha, at.g * alpha, at.r * alpha, alpha};
      for (size_t i = 0; i < values.size(); ++i) corners[i][column] = std::min(values[i], 255.0f);
    }
    for (size_t i = 0; i < channels.size(); ++i) {
      for (int x = 0; x < width; ++x) {
        const float across = static_cast<float>(x) * columns / static_cast<float>(width);
        const int column = static_cast<int>(across);
        channels[i].push_back(
            Mix(corners[i][column], corners[i][column + 1], across - static_cast<float>(column)));
      }
    }
  }
};

void MixRows(const LightRow& above, const LightRow& below, float part, int width, uint32_t* pixels) {
  std::fill_n(pixels, width, 0);
  for (int i = 0; i < 4; ++i) {
    const float *from = above.channels[i].data(), *to = below.channels[i].data();
    for (int x = 0; x < width; ++x)
      pixels[x] |= static_cast<uint32_t>(static_cast<int>(Mix(from[x], to[x], part) + 0.5f)) << (8 * i);
  }
}

int TileWidth(int width) { return static_cast<int>(std::lround(static_cast<float>(width) / tilesAcross)); }

const Sprite& PatternOf(const Look& look) { return *World::Current().Get<Sprites>().Find(look.pattern); }

// May be called from any thread. Without a pattern the light has the strength of one at its mean.
TexturePtr PaintLight(const Look& look, float light, int width, const Texture* pattern) {
  const uint8_t mean = look.pattern ? 100 : 255;
  const int height = width * 20 / 13;
  TexturePtr picture = Texture::Create(width, height);
  std::vector<uint8_t> strengths(width, mean);
  LightRow above(look, 0, light, width), below = above;
  for (int y = 0, done = -1; y < height; ++y) {
    const float down = static_cast<float>(y) * rows / static_cast<float>(height);
    if (const int row = static_cast<int>(down); row != done) {
      done = row;
      above = std::move(below);
      below = LightRow(look, static_cast<float>(row + 1) / rows, light, width);
    }
    uint32_t* pixels = &picture->At(0, y);
    MixRows(above, below, down - std::floor(down), width, pixels);
    if (pattern) {
      const int side = pattern->Width();
      const uint32_t* texels = pattern->Pixels() + static_cast<size_t>(y % pattern->Height()) * side;
      for (int x = 0; x < width; x += side) {
        for (int i = 0; i < std::min(side, width - x); ++i)
          strengths[x + i] = static_cast<uint8_t>(texels[i] >> 24);
      }
    }
    for (int x = 0; x < width; x += Spans::MaxLength)
      Spans::Cover(pixels + x, strengths.data() + x, std::min(Spans::MaxLength, width - x));
  }
  picture->Changed();
  return picture;
}

// As sharpened sprites: no frame waits for the pattern, a thread adds it in the same texture.
struct RestingFoils {
  struct Foil {
    TexturePtr shown;
    std::future<TexturePtr> whole;
  };
  std::map<CardRarityTier, Foil> foils;

  RestingFoils() {
    World::Current().frameSystems.Add([this] {
      for (auto& [tier, foil] : foils) TakeWhole(foil);
    });
  }
  static void TakeWhole(Foil& foil) {
    if (!foil.whole.valid()) return;
    if (foil.whole.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      Guarded("A foil", [&] { foil.shown->Take(*foil.whole.get()); });
    } else {
      World::Current().Get<SceneChange>().StillWaiting();
    }
  }
};

}  // namespace

bool FoilPicture::HasPattern(CardRarityTier tier) { return LookOf(tier).pattern; }

TexturePtr FoilPicture::Resting(CardRarityTier tier) {
  const Look& look = LookOf(tier);
  if (!look.pattern) return nullptr;
  auto& [shown, whole] = World::Current().Get<RestingFoils>().foils[tier];
  if (shown) return shown;
  constexpr int width = 480, plainWidth = 65;
  if (!World::Current().Get<Sprites>().sharpensLater) return shown = Paint(tier, 0, width);
  whole = Background::Begin([&look, file = PatternOf(look).file] {
    TexturePtr made = PaintLight(look, 0, width, LoadPicture(file, TileWidth(width)).get());
    made->Prepare();
    return made;
  });
  return shown = PaintLight(look, 0, plainWidth, nullptr);
}

TexturePtr FoilPicture::Paint(CardRarityTier tier, float light, int width) {
  const Look& look = LookOf(tier);
  TexturePtr pattern;
  if (look.pattern) {
    const auto side = static_cast<float>(TileWidth(width));
    pattern = World::Current().Get<Sprites>().Load(PatternOf(look), {side, side});
  }
  return PaintLight(look, light, width, pattern.get());
}
