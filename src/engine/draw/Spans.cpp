#include "engine/draw/Spans.h"

#include <cstring>

namespace {

using Spans::MaxLength;

// Pixels that lie anywhere in a texture are read by a loop of their own, which the compiler must leave alone:
// few processors read from many places at once. The loops before and after it become vector code.

// Two channels at a time, in the halves of a word: channels times a factor of 0 to 255, divided by 255
// rounded.
inline uint32_t Scaled(uint32_t pair, uint32_t factor) {
  uint32_t product = pair * factor + 0x00800080;
  return (product + (product >> 8 & 0x00ff00ff)) >> 8 & 0x00ff00ff;
}

inline uint32_t ScaledPixel(uint32_t pixel, uint32_t factor) {
  return Scaled(pixel & 0x00ff00ff, factor) | Scaled(pixel >> 8 & 0x00ff00ff, factor) << 8;
}

inline uint32_t Between(uint32_t from, uint32_t to, uint32_t part) {  // part of 256
  uint32_t even = (from & 0x00ff00ff) * (256 - part) + (to & 0x00ff00ff) * part;
  uint32_t odd = (from >> 8 & 0x00ff00ff) * (256 - part) + (to >> 8 & 0x00ff00ff) * part;
  return (even >> 8 & 0x00ff00ff) | (odd & 0xff00ff00);
}

inline int Wrapped(int value, int size) {
  int rest = value % size;
  return rest < 0 ? rest + size : rest;
}

// A column or row and its neighbour, with the part of the neighbour.
struct Step {
  int first, second;
  uint32_t part;
};

template <bool Repeat>
inline Step StepAt(float position, int size) {
  if constexpr (Repeat) {
    float whole = std::floor(position);
    int first = Wrapped(static_cast<int>(whole), size);
    return {first, first + 1 == size ? 0 : first + 1, static_cast<uint32_t>((position - whole) * 256)};
  } else {
    float inside = std::min(static_cast<float>(size - 1), std::max(0.0f, position));
    int first = static_cast<int>(inside);
    return {first, std::min(first + 1, size - 1),
            static_cast<uint32_t>((inside - static_cast<float>(first)) * 256)};
  }
}

inline uint32_t Bilinear(const uint32_t* upper, const uint32_t* lower, Step column, uint32_t rowPart) {
  uint32_t top = Between(upper[column.first], upper[column.second], column.part);
  uint32_t bottom = Between(lower[column.first], lower[column.second], column.part);
  return Between(top, bottom, rowPart);
}

// The picture lies upright on the screen: one pair of its rows serves the whole span.
void SampleUpright(const Texture::Level& texture, float u, float stepU, float v, int count,
                   uint32_t* pixels) {
  Step row = StepAt<false>(v, texture.height);
  const uint32_t* upper = texture.pixels + static_cast<size_t>(row.first) * texture.width;
  const uint32_t* lower = texture.pixels + static_cast<size_t>(row.second) * texture.width;
  float lastU = u + stepU * static_cast<float>(count - 1);
  int first = StepAt<false>(std::min(u, lastU), texture.width).first;
  int length = StepAt<false>(std::max(u, lastU), texture.width).second - first + 1;
  constexpr int Longest = 2 * MaxLength;
  if (length > Longest) {
    for (int i = 0; i < count; i++) {
      Step column = StepAt<false>(u + stepU * static_cast<float>(i), texture.width);
      pixels[i] = Bilinear(upper, lower, column, row.part);
    }
    return;
  }
  // Mixing the two rows first leaves two pixels to read for each one drawn.
  uint32_t mixed[Longest + 1];
  for (int i = 0; i < length; i++) mixed[i] = Between(upper[first + i], lower[first + i], row.part);
  mixed[length] = mixed[length - 1];
  const float start = u - static_cast<float>(first), last = static_cast<float>(length - 1);
  int places[MaxLength];
  uint32_t parts[MaxLength], here[MaxLength], next[MaxLength];
  for (int i = 0; i < count; i++) {
    float place = std::min(last, std::max(0.0f, start + stepU * static_cast<float>(i)));
    places[i] = static_cast<int>(place);
    parts[i] = static_cast<uint32_t>(static_cast<int>((place - static_cast<float>(places[i])) * 256));
  }
#pragma clang loop vectorize(disable)
  for (int i = 0; i < count; i++) {
    here[i] = mixed[places[i]];
    next[i] = mixed[places[i] + 1];
  }
  for (int i = 0; i < count; i++) pixels[i] = Between(here[i], next[i], parts[i]);
}

template <bool Repeat>
void SampleTurned(const Texture::Level& texture, const Spans::Places& places, int count, uint32_t* pixels) {
  struct Corner {
    int place[MaxLength];
    uint32_t pixel[MaxLength];
  } corners[4];
  uint32_t across[MaxLength], down[MaxLength];
  for (int i = 0; i < count; i++) {
    Step column = StepAt<Repeat>(places.x[i], texture.width),
         row = StepAt<Repeat>(places.y[i], texture.height);
    corners[0].place[i] = row.first * texture.width + column.first;
    corners[1].place[i] = row.first * texture.width + column.second;
    corners[2].place[i] = row.second * texture.width + column.first;
    corners[3].place[i] = row.second * texture.width + column.second;
    across[i] = column.part;
    down[i] = row.part;
  }
#pragma clang loop vectorize(disable)
  for (int i = 0; i < count; i++) {
    for (Corner& corner : corners) corner.pixel[i] = texture.pixels[corner.place[i]];
  }
  for (int i = 0; i < count; i++) {
    pixels[i] = Between(Between(corners[0].pixel[i], corners[1].pixel[i], across[i]),
                        Between(corners[2].pixel[i], corners[3].pixel[i], across[i]), down[i]);
  }
}

// The picture's pixels fall exactly on the screen's: copies. False when they don't.
bool Copy(const Texture::Level& texture, float u, float stepU, float v, int count, uint32_t* pixels) {
  constexpr float Near = 1.0f / 32;
  float column = std::round(u), row = std::round(v);
  if (std::abs(stepU - 1) * static_cast<float>(count) > Near || std::abs(u - column) > Near) return false;
  if (std::abs(v - row) > Near) return false;
  int first = static_cast<int>(column);
  if (first < 0 || first + count > texture.width || row < 0 || row >= static_cast<float>(texture.height)) {
    return false;
  }
  std::memcpy(pixels, texture.pixels + static_cast<size_t>(row) * texture.width + first,
              count * sizeof(uint32_t));
  return true;
}

}  // namespace

void Spans::Blend(uint32_t* __restrict frame, const uint32_t* __restrict source, int count) {
  for (int i = 0; i < count; i++) frame[i] = source[i] + ScaledPixel(frame[i], 255 - (source[i] >> 24));
}

void Spans::Add(uint32_t* frame, const uint32_t* source, int count) {
  auto* __restrict to = reinterpret_cast<uint8_t*>(frame);
  auto* __restrict from = reinterpret_cast<const uint8_t*>(source);
  for (int i = 0; i < count * 4; i++) to[i] = static_cast<uint8_t>(std::min(to[i] + from[i], 255));
}

void Spans::Multiply(uint8_t* __restrict coverage, const uint8_t* __restrict factors, int count) {
  for (int i = 0; i < count; i++) {
    uint16_t product = static_cast<uint16_t>(coverage[i] * factors[i] + 128);
    coverage[i] = static_cast<uint8_t>((product + (product >> 8)) >> 8);
  }
}

void Spans::Multiply(uint32_t* pixels, const uint32_t* factors, int count) {
  Multiply(reinterpret_cast<uint8_t*>(pixels), reinterpret_cast<const uint8_t*>(factors), count * 4);
}

void Spans::Multiply(uint32_t* pixels, uint32_t factor, int count) {
  if (factor == 0xffffffff) return;
  uint32_t factors[MaxLength];
  std::fill_n(factors, count, factor);
  Multiply(pixels, factors, count);
}

void Spans::Cover(uint32_t* __restrict pixels, const uint8_t* __restrict coverage, int count) {
  for (int i = 0; i < count; i++) pixels[i] = ScaledPixel(pixels[i], coverage[i]);
}

void Spans::Locate(const Matrix& toPlane, int x, int y, int count, Places& places) {
  const auto& m = toPlane.m;
  float centerX = static_cast<float>(x) + 0.5f, centerY = static_cast<float>(y) + 0.5f;
  float placeX = m[0] * centerX + m[1] * centerY + m[2], placeY = m[3] * centerX + m[4] * centerY + m[5];
  if (toPlane.IsAffine()) {
    for (int i = 0; i < count; i++) {
      places.x[i] = placeX + m[0] * static_cast<float>(i);
      places.y[i] = placeY + m[3] * static_cast<float>(i);
    }
  } else {
    float depth = toPlane.Depth({centerX, centerY});
    for (int i = 0; i < count; i++) {
      float scale = 1 / (depth + m[6] * static_cast<float>(i));
      places.x[i] = (placeX + m[0] * static_cast<float>(i)) * scale;
      places.y[i] = (placeY + m[3] * static_cast<float>(i)) * scale;
    }
  }
}

Matrix Spans::ToTexels(const Texture::Level& texture, const Matrix& toUv) {
  float width = static_cast<float>(texture.width), height = static_cast<float>(texture.height);
  return Matrix{{width, 0, -0.5f, 0, height, -0.5f, 0, 0, 1}} * toUv;
}

void Spans::Sample(const Texture::Level& texture, const Matrix& toTexels, bool repeat, int x, int y,
                   int count, uint32_t* pixels) {
  const auto& m = toTexels.m;
  if (!repeat && toTexels.IsAffine() && std::abs(m[3]) < 1e-6f) {
    float centerX = static_cast<float>(x) + 0.5f, centerY = static_cast<float>(y) + 0.5f;
    float u = m[0] * centerX + m[1] * centerY + m[2], v = m[4] * centerY + m[5];
    if (!Copy(texture, u, m[0], v, count, pixels)) SampleUpright(texture, u, m[0], v, count, pixels);
    return;
  }
  Places places;
  Locate(toTexels, x, y, count, places);
  repeat ? SampleTurned<true>(texture, places, count, pixels)
         : SampleTurned<false>(texture, places, count, pixels);
}
