/*
 * Applies a material's effects in place to one row of premultiplied pixels with alpha in the top
 * byte. Grey and tint need nothing but the colours, so a row without other effects ends there.
 * Shine, dissolve and mask also need each pixel's place on the picture, which is worked out once
 * for all three. Light is added before the dissolve and the mask, so that both fade it together
 * with the picture.
 */
#include "engine/draw/MaterialSpans.h"

#include <random>

namespace {

constexpr int NoiseSize = 128;

// Clouds that repeat on all sides: smoothed random values at four sizes, spread evenly over 0 to 1 so that a
// dissolve eats the picture at a steady rate.
std::vector<float> MakeClouds() {
  std::vector<float> clouds(NoiseSize * NoiseSize);
  // The fixed seed gives the same clouds on every run.
  std::mt19937 random(7);
  float weight = 1;
  // Grids of 4, 8, 16 and 32 cells a side, each weighing 0.55 of the one before: 1, 0.55, 0.3025
  // and so on.
  for (int cells = 4; cells <= 32; cells *= 2, weight *= 0.55f) {
    std::vector<float> values(cells * cells);
    for (float& value : values)
      value = static_cast<float>(random()) / static_cast<float>(std::mt19937::max());
    for (int y = 0; y < NoiseSize; y++) {
      for (int x = 0; x < NoiseSize; x++) {
        float cellX = static_cast<float>(x * cells) / NoiseSize,
              cellY = static_cast<float>(y * cells) / NoiseSize;
        int left = static_cast<int>(cellX), top = static_cast<int>(cellY);
        // Flat at 0 and 1, so that no creases show where cells meet.
        auto smooth = [](float part) { return part * part * (3 - 2 * part); };
        float partX = smooth(cellX - static_cast<float>(left)),
              partY = smooth(cellY - static_cast<float>(top));
        // Wraps around: column 4 of 4 is column 0 again, which makes opposite sides fit together.
        auto at = [&](int column, int row) { return values[row % cells * cells + column % cells]; };
        clouds[y * NoiseSize + x] +=
            weight * std::lerp(std::lerp(at(left, top), at(left + 1, top), partX),
                               std::lerp(at(left, top + 1), at(left + 1, top + 1), partX), partY);
      }
    }
  }
  // Each value gives way to its rank among all 16384, so that about a quarter of them lies below
  // 0.25.
  std::vector<int> order(clouds.size());
  for (size_t i = 0; i < order.size(); i++) order[i] = static_cast<int>(i);
  std::sort(order.begin(), order.end(), [&](int a, int b) { return clouds[a] < clouds[b]; });
  std::vector<float> even(clouds.size());
  for (size_t i = 0; i < order.size(); i++) {
    even[order[i]] = (static_cast<float>(i) + 0.5f) / static_cast<float>(order.size());
  }
  return even;
}

void Clouds(const Spans::Places& places, int count, float* noise) {
  // Made on the first call and only read after that.
  static const std::vector<float> clouds = MakeClouds();
  for (int i = 0; i < count; i++) {
    float x = places.x[i] * NoiseSize, y = places.y[i] * NoiseSize;
    float left = std::floor(x), top = std::floor(y);
    auto at = [&](int right, int below) {
      // The mask wraps negative places as well, -1 to 127, but works only while NoiseSize is a
      // power of two.
      int column = (static_cast<int>(left) + right) & (NoiseSize - 1);
      int row = (static_cast<int>(top) + below) & (NoiseSize - 1);
      return clouds[row * NoiseSize + column];
    };
    noise[i] =
        std::lerp(std::lerp(at(0, 0), at(1, 0), x - left), std::lerp(at(0, 1), at(1, 1), x - left), y - top);
  }
}

// Adds light in proportion to the pixel's alpha, so that clear pixels stay clear, and stops at
// alpha, which no premultiplied channel may exceed: red 100 at alpha 128 with full light and
// amount 0.5 would be 164 and becomes 128.
uint32_t Lit(uint32_t pixel, const Color& light, float amount) {
  auto alpha = static_cast<float>(pixel >> 24);
  auto channel = [&](int shift, float value) {
    float lit = static_cast<float>(pixel >> shift & 255) + value * amount * alpha;
    return static_cast<uint32_t>(std::min(lit, alpha)) << shift;
  };
  return (pixel & 0xff000000) | channel(16, light.r) | channel(8, light.g) | channel(0, light.b);
}

// Scales all four channels, alpha too, two at a time in one multiplication. The factor runs from 0
// to 256, so that 256 returns the pixel unchanged; callers may pass amounts outside 0 to 1.
uint32_t Faded(uint32_t pixel, float amount) {
  auto factor = static_cast<uint32_t>(std::clamp(amount, 0.0f, 1.0f) * 256);
  return ((pixel & 0x00ff00ff) * factor >> 8 & 0x00ff00ff) |
         ((pixel >> 8 & 0x00ff00ff) * factor & 0xff00ff00);
}

void MakeGrey(float amount, int count, uint32_t* pixels) {
  auto part = static_cast<int>(std::clamp(amount, 0.0f, 1.0f) * 256);
  for (int i = 0; i < count; i++) {
    int r = pixels[i] >> 16 & 255, g = pixels[i] >> 8 & 255, b = pixels[i] & 255;
    // The weights add up to 256, so white stays 255 and grey never exceeds the pixel's alpha.
    int grey = (r * 54 + g * 183 + b * 19) >> 8;
    r += (grey - r) * part / 256, g += (grey - g) * part / 256, b += (grey - b) * part / 256;
    pixels[i] = (pixels[i] & 0xff000000) | static_cast<uint32_t>(r << 16 | g << 8 | b);
  }
}

void Tint(const Color& tint, int count, uint32_t* pixels) {
  // The tint's own alpha only says how much to mix in. Its colour is taken as opaque and then
  // scaled to each pixel's alpha: a channel of 200 counts as 40 where alpha is 51.
  uint32_t color = tint.WithAlpha(1).Premultiplied();
  auto part = static_cast<int>(std::clamp(tint.a, 0.0f, 1.0f) * 256);
  for (int i = 0; i < count; i++) {
    int alpha = static_cast<int>(pixels[i] >> 24);
    uint32_t mixed = pixels[i] & 0xff000000;
    for (int shift = 0; shift < 24; shift += 8) {
      int from = pixels[i] >> shift & 255, to = static_cast<int>(color >> shift & 255) * alpha / 255;
      mixed |= static_cast<uint32_t>(from + (to - from) * part / 256) << shift;
    }
    pixels[i] = mixed;
  }
}

void Dissolve(const Material& material, const Spans::Places& places, int count, uint32_t* pixels) {
  // Rows have a fixed size here, so count must not exceed Spans::MaxLength.
  float noise[Spans::MaxLength];
  if (material.noise) {
    uint32_t texels[Spans::MaxLength];
    const Texture& texture = *material.noise;
    for (int i = 0; i < count; i++) {
      // Taking the floor away repeats the noise outside 0 to 1. A tiny negative place can round to
      // exactly 1, hence the limit to the last texel below.
      float u = places.x[i] - std::floor(places.x[i]), v = places.y[i] - std::floor(places.y[i]);
      int x = std::min(texture.Width() - 1, static_cast<int>(u * static_cast<float>(texture.Width())));
      int y = std::min(texture.Height() - 1, static_cast<int>(v * static_cast<float>(texture.Height())));
      texels[i] = texture.Pixels()[static_cast<size_t>(y) * texture.Width() + x];
      noise[i] = static_cast<float>(texels[i] >> 24) / 255;
    }
  } else {
    Clouds(places, count, noise);
  }
  constexpr float Rim = 0.02f;  // softens the eaten edge
  float width = std::max(material.edgeWidth, Rim);
  // Runs from -width at cutoff 0, where nothing glows yet, to 1 at cutoff 1, where nothing is
  // left. With cutoff 0.5 and width 0.08 it is 0.46: noise of 0.5 is then 0.04 above it, glows at
  // half strength and isn't faded yet.
  float gone = material.cutoff * (1 + width) - width;
  for (int i = 0; i < count; i++) {
    float left = noise[i] - gone;
    float glow = std::clamp(1 - left / width, 0.0f, 1.0f);
    pixels[i] = Faded(Lit(pixels[i], material.edge, glow * 1.5f * material.edge.a), left / Rim);
  }
}

void Shine(const Material& material, const Spans::Places& places, int count, uint32_t* pixels) {
  constexpr float Slant = 0.35f;
  float width = std::max(material.shineWidth, 0.001f);
  // Starts one width before the picture and ends one width after it, so that the band slides in
  // and out instead of popping up.
  float middle = material.shine * (1 + 2 * width) - width;
  for (int i = 0; i < count; i++) {
    // The division brings the bottom right corner back to 1.
    float place = (places.x[i] + Slant * places.y[i]) / (1 + Slant);
    float near = std::max(0.0f, 1 - std::abs(place - middle) / width);
    if (near > 0) pixels[i] = Lit(pixels[i], material.shineColor, near * near * material.shineColor.a);
  }
}

void Hide(float mask, const Spans::Places& places, int count, uint32_t* pixels) {
  constexpr float Rim = 0.01f;
  // The soft rim lies beyond the picture at mask 0, which leaves the right end whole, and before
  // its left end at mask 1.
  float end = (1 - mask) * (1 + Rim);
  for (int i = 0; i < count; i++) pixels[i] = Faded(pixels[i], (end - places.x[i]) / Rim);
}

}  // namespace

void MaterialSpans::Apply(const Material& material, const Matrix& toUv, int x, int y, int count,
                          uint32_t* pixels) {
  if (material.greyscale > 0) MakeGrey(material.greyscale, count, pixels);
  if (material.tint.a > 0) Tint(material.tint, count, pixels);
  // At 0 and at 1 the band is just outside the picture, so both count as off.
  bool shines = material.shine > 0 && material.shine < 1;
  if (!shines && material.cutoff <= 0 && material.mask <= 0) return;
  Spans::Places places;
  Spans::Locate(toUv, x, y, count, places);
  if (shines) Shine(material, places, count, pixels);
  if (material.cutoff > 0) Dissolve(material, places, count, pixels);
  if (material.mask > 0) Hide(material.mask, places, count, pixels);
}
