#include "engine/draw/Spans.h"

#include <cstring>

namespace {

using Spans::MaxLength;

// Phones work on eight numbers of 16 bits at once, so the loops here see pixels as halves: each holds two
// channels, and a factor stands in both halves of its word.
using Half [[gnu::may_alias]] = uint16_t;
constexpr uint32_t BothHalves = 0x00010001;

inline const Half* Halves(const uint32_t* pixels) { return reinterpret_cast<const Half*>(pixels); }
inline Half* Halves(uint32_t* pixels) { return reinterpret_cast<Half*>(pixels); }

// Both channels times a factor of 0 to 255, divided by 255 rounded.
inline uint16_t Scaled(uint16_t pair, uint16_t factor) {
  auto even = static_cast<uint16_t>((pair & 255) * factor + 128),
       odd = static_cast<uint16_t>((pair >> 8) * factor + 128);
  even = static_cast<uint16_t>(even + (even >> 8));
  odd = static_cast<uint16_t>(odd + (odd >> 8));
  return static_cast<uint16_t>(even >> 8 | (odd & 0xff00));
}

// A part of 256 of the way from one to the other. Arithmetic modulo 65536 gives the exact sum.
inline uint16_t Between(uint16_t from, uint16_t to, uint16_t part) {
  const auto even = static_cast<uint16_t>((from << 8) + ((to & 255) - (from & 255)) * part);
  const auto odd = static_cast<uint16_t>((from & 0xff00) + ((to >> 8) - (from >> 8)) * part);
  return static_cast<uint16_t>(even >> 8 | (odd & 0xff00));
}

void Mix(const uint32_t* from, const uint32_t* to, const uint32_t* parts, int count,
         uint32_t* __restrict mixed) {
  const Half *first = Halves(from), *second = Halves(to), *part = Halves(parts);
  Half* __restrict out = Halves(mixed);
  for (int i = 0; i < 2 * count; i++) out[i] = Between(first[i], second[i], part[i]);
}

void Mix(const uint32_t* from, const uint32_t* to, uint32_t part, int count, uint32_t* __restrict mixed) {
  const Half *first = Halves(from), *second = Halves(to);
  Half* __restrict out = Halves(mixed);
  const auto same = static_cast<uint16_t>(part);
  for (int i = 0; i < 2 * count; i++) out[i] = Between(first[i], second[i], same);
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

// Few processors read from many places at once, so pixels that lie anywhere are read by loops of their own,
// which the compiler leaves alone; the loops before and after become vector code.

// Rows of a texture: the two that lie round a place.
struct Rows {
  const uint32_t *upper, *lower;
  uint32_t part;
};

Rows RowsAt(const Texture::Level& texture, float v) {
  const Step row = StepAt<false>(v, texture.height);
  return {texture.pixels + static_cast<size_t>(row.first) * texture.width,
          texture.pixels + static_cast<size_t>(row.second) * texture.width, row.part};
}

// The picture lies upright on the screen: one pair of its rows serves the whole span. `step` is at most 2.
void SampleUpright(const Texture::Level& texture, float u, float step, float v, int count, uint32_t* pixels) {
  const Rows rows = RowsAt(texture, v);
  const float lastU = u + step * static_cast<float>(count - 1);
  const int first = StepAt<false>(std::min(u, lastU), texture.width).first;
  const int length = StepAt<false>(std::max(u, lastU), texture.width).second - first + 1;
  // Mixing the two rows first leaves two pixels to read for each one drawn.
  uint32_t mixed[2 * MaxLength + 3];
  Mix(rows.upper + first, rows.lower + first, rows.part, length, mixed);
  mixed[length] = mixed[length - 1];
  const float start = u - static_cast<float>(first), last = static_cast<float>(length - 1);
  int places[MaxLength];
  uint32_t parts[MaxLength], here[MaxLength], next[MaxLength];
  for (int i = 0; i < count; i++) {
    const float place = std::min(last, std::max(0.0f, start + step * static_cast<float>(i)));
    places[i] = static_cast<int>(place);
    parts[i] =
        static_cast<uint32_t>(static_cast<int>((place - static_cast<float>(places[i])) * 256)) * BothHalves;
  }
#pragma clang loop vectorize(disable)
  for (int i = 0; i < count; i++) {
    here[i] = mixed[places[i]];
    next[i] = mixed[places[i] + 1];
  }
  Mix(here, next, parts, count, pixels);
}

// Four pixels round each place, mixed.
struct Neighbours {
  uint32_t topLeft[MaxLength], topRight[MaxLength], bottomLeft[MaxLength], bottomRight[MaxLength];
  uint32_t across[MaxLength], down[MaxLength];

  void Mix(int count, uint32_t* pixels) {
    ::Mix(topLeft, bottomLeft, down, count, topLeft);
    ::Mix(topRight, bottomRight, down, count, topRight);
    ::Mix(topLeft, topRight, across, count, pixels);
  }
};

// Four pixels that lie anywhere, each with the one to its right.
inline void ReadPairs(const uint32_t* pixels, const int* places, uint32_t* left, uint32_t* right) {
  using Pairs = uint64_t __attribute__((vector_size(16)));
  using Four = uint32_t __attribute__((vector_size(16)));
  const auto pair = [&](int i) {
    uint64_t both;
    std::memcpy(&both, pixels + places[i], sizeof(both));
    return both;
  };
  const Four first = reinterpret_cast<Four>(Pairs{pair(0), pair(1)}),
             second = reinterpret_cast<Four>(Pairs{pair(2), pair(3)});
  const Four lefts = __builtin_shufflevector(first, second, 0, 2, 4, 6),
             rights = __builtin_shufflevector(first, second, 1, 3, 5, 7);
  std::memcpy(left, &lefts, sizeof(lefts));
  std::memcpy(right, &rights, sizeof(rights));
}

void SampleTurned(const Texture::Level& texture, const Spans::Places& places, int count, uint32_t* pixels) {
  const float right = static_cast<float>(texture.width - 1), bottom = static_cast<float>(texture.height - 1);
  const int lastColumn = std::max(0, texture.width - 2), lastRow = std::max(0, texture.height - 2);
  const int toBelow = texture.height > 1 ? texture.width : 0;
  int first[MaxLength + 3];
  Neighbours corners;
  for (int i = 0; i < count; i++) {
    const float x = std::min(right, std::max(0.0f, places.x[i])),
                y = std::min(bottom, std::max(0.0f, places.y[i]));
    const int column = std::min(static_cast<int>(x), lastColumn),
              row = std::min(static_cast<int>(y), lastRow);
    first[i] = row * texture.width + column;
    corners.across[i] =
        static_cast<uint32_t>(static_cast<int>((x - static_cast<float>(column)) * 256)) * BothHalves;
    corners.down[i] =
        static_cast<uint32_t>(static_cast<int>((y - static_cast<float>(row)) * 256)) * BothHalves;
  }
  if (texture.width > 1) {
    std::fill_n(first + count, 3, 0);
    for (int i = 0; i < count; i += 4) {
      ReadPairs(texture.pixels, first + i, corners.topLeft + i, corners.topRight + i);
      ReadPairs(texture.pixels + toBelow, first + i, corners.bottomLeft + i, corners.bottomRight + i);
    }
  } else {
    for (int i = 0; i < count; i++) {
      corners.topLeft[i] = corners.topRight[i] = texture.pixels[first[i]];
      corners.bottomLeft[i] = corners.bottomRight[i] = texture.pixels[first[i] + toBelow];
    }
  }
  corners.Mix(count, pixels);
}

void SampleRepeated(const Texture::Level& texture, const Spans::Places& places, int count, uint32_t* pixels) {
  Neighbours corners;
  for (int i = 0; i < count; i++) {
    const Step column = StepAt<true>(places.x[i], texture.width),
               row = StepAt<true>(places.y[i], texture.height);
    const uint32_t* upper = texture.pixels + static_cast<size_t>(row.first) * texture.width;
    const uint32_t* lower = texture.pixels + static_cast<size_t>(row.second) * texture.width;
    corners.topLeft[i] = upper[column.first];
    corners.topRight[i] = upper[column.second];
    corners.bottomLeft[i] = lower[column.first];
    corners.bottomRight[i] = lower[column.second];
    corners.across[i] = column.part * BothHalves;
    corners.down[i] = row.part * BothHalves;
  }
  corners.Mix(count, pixels);
}

// The picture is drawn much larger than it is: between two places there is nothing to see but the way from
// one to the other, so every second one is read.
void SampleEnlarged(const Texture::Level& texture, const Matrix& toTexels, int x, int y, int count,
                    uint32_t* pixels) {
  const auto& m = toTexels.m;
  const Vec2 start = toTexels * Vec2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
  const int some = count / 2 + 1;
  Spans::Places places;
  for (int i = 0; i < some; i++) {
    places.x[i] = start.x + 2 * m[0] * static_cast<float>(i);
    places.y[i] = start.y + 2 * m[3] * static_cast<float>(i);
  }
  uint32_t read[MaxLength], between[MaxLength];
  SampleTurned(texture, places, some, read);
  const auto *first = reinterpret_cast<const uint8_t*>(read), *second = first + sizeof(uint32_t);
  auto* mean = reinterpret_cast<uint8_t*>(between);
  for (int i = 0; i < 4 * (some - 1); i++) mean[i] = static_cast<uint8_t>((first[i] + second[i] + 1) >> 1);
  for (int i = 0; i < count / 2; i++) {
    pixels[2 * i] = read[i];
    pixels[2 * i + 1] = between[i];
  }
  if (count % 2) pixels[count - 1] = read[some - 1];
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
  uint32_t clear[MaxLength];
  for (int start = 0; start < count; start += MaxLength) {
    const int some = std::min(MaxLength, count - start);
    for (int i = 0; i < some; i++) clear[i] = (255 - (source[start + i] >> 24)) * BothHalves;
    Half* __restrict to = Halves(frame + start);
    const Half *from = Halves(source + start), *factor = Halves(clear);
    for (int i = 0; i < 2 * some; i++) to[i] = static_cast<uint16_t>(from[i] + Scaled(to[i], factor[i]));
  }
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
  // Channels 0 and 2 of a pixel take turns in the halves, and so do their factors.
  uint32_t even[MaxLength], odd[MaxLength];
  std::fill_n(even, count, factor & 0x00ff00ff);
  std::fill_n(odd, count, factor >> 8 & 0x00ff00ff);
  const Half *evens = Halves(even), *odds = Halves(odd);
  Half* __restrict pairs = Halves(pixels);
  for (int i = 0; i < 2 * count; i++) {
    pairs[i] = static_cast<uint16_t>(Scaled(pairs[i] & 255, evens[i]) | Scaled(pairs[i] >> 8, odds[i]) << 8);
  }
}

void Spans::Cover(uint32_t* __restrict pixels, const uint8_t* __restrict coverage, int count) {
  uint32_t factors[MaxLength];
  for (int i = 0; i < count; i++) factors[i] = coverage[i] * BothHalves;
  const Half* factor = Halves(factors);
  Half* __restrict pairs = Halves(pixels);
  for (int i = 0; i < 2 * count; i++) pairs[i] = Scaled(pairs[i], factor[i]);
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
    if (Copy(texture, u, m[0], v, count, pixels)) return;
    if (std::abs(m[0]) <= 2) return SampleUpright(texture, u, m[0], v, count, pixels);
  }
  constexpr float enlarged = 1.0f / 3;  // of the picture's pixels, from one of the screen to the next
  if (!repeat && toTexels.IsAffine() && m[0] * m[0] + m[3] * m[3] < enlarged * enlarged)
    return SampleEnlarged(texture, toTexels, x, y, count, pixels);
  Places places;
  Locate(toTexels, x, y, count, places);
  repeat ? SampleRepeated(texture, places, count, pixels) : SampleTurned(texture, places, count, pixels);
}
