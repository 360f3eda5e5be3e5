#include "engine/draw/ShapeSpans.h"

namespace {

// Premultiplied colours from 0 to 255, a channel at a time.
struct Colors {
  float channel[4][Spans::MaxLength];  // b, g, r, a as in the pixels
};

// A tween that swings over its goal asks for more than a full colour.
float Inside(float value) { return std::min(1.0f, std::max(0.0f, value)); }

std::array<float, 4> Channels(const Color& color) {
  const float alpha = Inside(color.a) * 255;
  return {Inside(color.b) * alpha, Inside(color.g) * alpha, Inside(color.r) * alpha, alpha};
}

bool Plain(const Fill& fill) {
  return fill.colors[0] == fill.colors[1] &&
         (fill.radial || (fill.colors[0] == fill.colors[2] && fill.colors[0] == fill.colors[3]));
}

// Like along a line between two colours: the way of nearly all fills.
enum class Way { Down, Across, Outwards, FourColors };

Way WayOf(const Fill& fill) {
  const auto& [first, second, third, fourth] = fill.colors;
  if (fill.radial) return Way::Outwards;
  if (first == second && third == fourth) return Way::Down;
  return first == third && second == fourth ? Way::Across : Way::FourColors;
}

// How far along it each place lies, from 0 to 1.
void Walk(Way way, const Rect& rect, const Spans::Places& places, int count, float* parts) {
  const float right = 1 / rect.width, down = 1 / rect.height;
  if (way == Way::Outwards) {
    for (int i = 0; i < count; i++) {
      const float x = (places.x[i] - rect.x) * right * 2 - 1, y = (places.y[i] - rect.y) * down * 2 - 1;
      parts[i] = std::min(1.0f, std::sqrt(x * x + y * y));
    }
    return;
  }
  const float* along = way == Way::Down ? places.y : places.x;
  const float start = way == Way::Down ? rect.y : rect.x, scale = way == Way::Down ? down : right;
  for (int i = 0; i < count; i++) parts[i] = std::min(1.0f, std::max(0.0f, (along[i] - start) * scale));
}

void Evaluate(const Fill& fill, const Rect& rect, const Spans::Places& places, int count, Colors& colors) {
  std::array<float, 4> first = Channels(fill.colors[0]), second = Channels(fill.colors[1]);
  if (Plain(fill)) {
    for (int c = 0; c < 4; c++) std::fill_n(colors.channel[c], count, first[c]);
    return;
  }
  const Way way = WayOf(fill);
  if (way != Way::FourColors) {
    float parts[Spans::MaxLength];
    Walk(way, rect, places, count, parts);
    if (way == Way::Down) second = Channels(fill.colors[2]);
    for (int c = 0; c < 4; c++) {
      for (int i = 0; i < count; i++) colors.channel[c][i] = first[c] + (second[c] - first[c]) * parts[i];
    }
    return;
  }
  float across[Spans::MaxLength], down[Spans::MaxLength];
  Walk(Way::Across, rect, places, count, across);
  Walk(Way::Down, rect, places, count, down);
  std::array<float, 4> third = Channels(fill.colors[2]), fourth = Channels(fill.colors[3]);
  for (int c = 0; c < 4; c++) {
    float right = second[c] - first[c], below = third[c] - first[c];
    float twist = first[c] - second[c] - third[c] + fourth[c];
    for (int i = 0; i < count; i++) {
      colors.channel[c][i] = first[c] + right * across[i] + (below + twist * across[i]) * down[i];
    }
  }
}

// What is added before cutting to whole steps: a fixed fine pattern, so that long gradients show no bands.
struct Dither {
  static constexpr int Side = 8, Steps = 64;
  int16_t rows[Side + 1][Spans::MaxLength + Side];  // the last one rounds all alike

  Dither() {
    static constexpr int16_t order[Side][Side] = {
        {0, 32, 8, 40, 2, 34, 10, 42},    {48, 16, 56, 24, 50, 18, 58, 26}, {12, 44, 4, 36, 14, 46, 6, 38},
        {60, 28, 52, 20, 62, 30, 54, 22}, {3, 35, 11, 43, 1, 33, 9, 41},    {51, 19, 59, 27, 49, 17, 57, 25},
        {15, 47, 7, 39, 13, 45, 5, 37},   {63, 31, 55, 23, 61, 29, 53, 21}};
    for (int y = 0; y <= Side; y++) {
      for (int x = 0; x < Spans::MaxLength + Side; x++) {
        // One step short of a whole: a full colour stays what it is.
        rows[y][x] = y < Side ? std::min<int16_t>(order[y][x % Side], Steps - 2) : Steps / 2;
      }
    }
  }
  static const int16_t* At(bool dithered, int x, int y) {
    static const Dither dither;
    return dither.rows[dithered ? y & (Side - 1) : Side] + (x & (Side - 1));
  }
};

void Store(const Colors& colors, bool dithered, int x, int y, int count, uint32_t* pixels) {
  const int16_t* rounding = Dither::At(dithered, x, y);
  for (int i = 0; i < count; i++) {
    uint32_t pixel = 0;
    for (int c = 0; c < 4; c++) {
      const int value = static_cast<int>(colors.channel[c][i] * Dither::Steps) + rounding[i];
      pixel |= static_cast<uint32_t>(value / Dither::Steps) << (8 * c);
    }
    pixels[i] = pixel;
  }
}

// Stores mixtures of two colours, `parts` of 1 of the second. In numbers of 16 bits, of which a phone works
// on eight at once.
[[gnu::always_inline]] inline void StoreMixed(const std::array<float, 4>& first,
                                              const std::array<float, 4>& second, const float* parts,
                                              bool dithered, int x, int y, int count, uint32_t* pixels) {
  const int16_t* rounding = Dither::At(dithered, x, y);
  int16_t from[4], way[4], part[Spans::MaxLength];
  for (int c = 0; c < 4; c++) {
    from[c] = static_cast<int16_t>(first[c] * Dither::Steps + 1);
    way[c] = static_cast<int16_t>((second[c] - first[c]) * Dither::Steps * 2);
  }
  for (int i = 0; i < count; i++) part[i] = static_cast<int16_t>(static_cast<int>(parts[i] * INT16_MAX));
  uint16_t low[Spans::MaxLength], high[Spans::MaxLength];
  for (int i = 0; i < count; i++) {
    const auto channel = [&](int c) {
      const auto moved = static_cast<int16_t>(way[c] * part[i] >> 16);
      return static_cast<int16_t>(static_cast<int16_t>(from[c] + moved + rounding[i]) >> 6);
    };
    const int16_t alpha = channel(3);  // no colour is brighter than it, however they were rounded
    const int16_t blue = std::min(channel(0), alpha), green = std::min(channel(1), alpha);
    low[i] = static_cast<uint16_t>(blue | green << 8);
    high[i] = static_cast<uint16_t>(std::min(channel(2), alpha) | alpha << 8);
  }
  for (int i = 0; i < count; i++) pixels[i] = low[i] | static_cast<uint32_t>(high[i]) << 16;
}

std::array<float, 4> Faded(std::array<float, 4> channels, float opacity) {
  for (float& channel : channels) channel *= opacity;
  return channels;
}

// Mixes the border in.
void PaintBorder(const Shape& shape, float pixelsPerUnit, const Spans::Places& places, const float* distance,
                 int count, Colors& colors) {
  Colors border;
  Evaluate(shape.border, shape.rect, places, count, border);
  const float width = shape.borderWidth * pixelsPerUnit;
  for (int c = 0; c < 4; c++) {
    for (int i = 0; i < count; i++) {
      const float rim = std::min(1.0f, std::max(0.0f, distance[i] + width + 0.5f));
      colors.channel[c][i] += (border.channel[c][i] - colors.channel[c][i]) * rim;
    }
  }
}

// What the outline leaves of each pixel. `reach` is the softness in pixels.
void Cover(float reach, float opacity, const float* distance, int count, float* coverage) {
  if (reach > 0.5f) {
    const float scale = 1 / (2 * reach);
    for (int i = 0; i < count; i++) {
      const float part = std::min(1.0f, std::max(0.0f, 0.5f - distance[i] * scale));
      coverage[i] = part * part * (3 - 2 * part) * opacity;
    }
  } else {
    for (int i = 0; i < count; i++) {
      coverage[i] = std::min(1.0f, std::max(0.0f, 0.5f - distance[i])) * opacity;
    }
  }
}

// The pixels of a row whose centres lie inside a rectangle that is turned or seen from the side.
ShapeSpans::Inner InnerOfTurned(const Rect& rect, const Matrix& toLocal, int x, int y, int count) {
  if (rect.Empty()) return {0, 0};
  const auto& m = toLocal.m;
  const float centerX = static_cast<float>(x) + 0.5f, centerY = static_cast<float>(y) + 0.5f;
  const auto last = static_cast<float>(count);
  float first = 0, end = last;
  // Each side is a line across the screen: the distance from it grows evenly along the row.
  const auto cut = [&](int axis, float side, float sign) {
    const float* row = &m[3 * axis];
    const float step = sign * (row[0] - side * m[6]);
    const float start = sign * (row[0] * centerX + row[1] * centerY + row[2] -
                                side * (m[6] * centerX + m[7] * centerY + m[8]));
    if (std::abs(step) < 1e-9f) {
      if (start < 0) end = 0;
    } else {
      const float place = std::clamp(-start / step, -1.0f, last + 1);
      step > 0 ? first = std::max(first, std::ceil(place)) : end = std::min(end, std::floor(place) + 1);
    }
  };
  cut(0, rect.x, 1);
  cut(0, rect.Right(), -1);
  cut(1, rect.y, 1);
  cut(1, rect.Bottom(), -1);
  return first < end ? ShapeSpans::Inner{static_cast<int>(first), static_cast<int>(end)}
                     : ShapeSpans::Inner{0, 0};
}

}  // namespace

void ShapeSpans::Distance(const Rect& rect, const Corners& radii, float pixelsPerUnit,
                          const Spans::Places& places, int count, float* distance) {
  float halfWidth = rect.width / 2, halfHeight = rect.height / 2, most = std::min(halfWidth, halfHeight);
  float topLeft = std::min(radii.topLeft, most), topRight = std::min(radii.topRight, most);
  float bottomLeft = std::min(radii.bottomLeft, most), bottomRight = std::min(radii.bottomRight, most);
  Vec2 center = rect.Center();
  for (int i = 0; i < count; i++) {
    float x = places.x[i] - center.x, y = places.y[i] - center.y;
    float top = x < 0 ? topLeft : topRight, bottom = x < 0 ? bottomLeft : bottomRight;
    float radius = y < 0 ? top : bottom;
    float outX = std::abs(x) - halfWidth + radius, outY = std::abs(y) - halfHeight + radius;
    float farX = std::max(outX, 0.0f), farY = std::max(outY, 0.0f);
    float inside = std::min(std::max(outX, outY), 0.0f);
    distance[i] = (inside + std::sqrt(farX * farX + farY * farY) - radius) * pixelsPerUnit;
  }
}

ShapeSpans::Inner ShapeSpans::InnerOf(const Rect& rect, const Corners& radii, float rim,
                                      const Matrix& toLocal, int x, int y, int count) {
  const float step = toLocal.m[0];
  const float radius = std::max({radii.topLeft, radii.topRight, radii.bottomLeft, radii.bottomRight});
  if (!toLocal.IsUpright() || step <= 0)
    return InnerOfTurned(rect.Grown(-rim - 0.3f * radius), toLocal, x, y, count);
  const float height = toLocal.m[4] * (static_cast<float>(y) + 0.5f) + toLocal.m[5];
  const float depth = std::min(height - rect.y, rect.Bottom() - height);  // from the nearer side
  if (depth < rim) return {0, 0};
  const float inset = depth < rim + radius ? rim + radius : rim;
  const float start = step * (static_cast<float>(x) + 0.5f) + toLocal.m[2];
  const auto pixel = [&](float place) {
    return static_cast<int>(std::clamp((place - start) / step, -1.0f, static_cast<float>(count)));
  };
  const int first = std::min(pixel(rect.x + inset) + 1, count);
  return {first, std::max(first, pixel(rect.Right() - inset))};
}

ShapeSpans::RowPainter::RowPainter(const Shape& shape, const Matrix& toLocal, float pixelsPerUnit,
                                   float opacity, const PixelRect& part)
    : shape(shape),
      toLocal(toLocal),
      pixelsPerUnit(pixelsPerUnit),
      opacity(Inside(opacity)),
      reach(shape.softness * pixelsPerUnit),
      rim(std::max(shape.borderWidth, shape.softness) + 1 / pixelsPerUnit),
      plain(Plain(shape.fill)),
      uniform(plain || (toLocal.IsUpright() && WayOf(shape.fill) == Way::Down)),
      top(Channels(shape.fill.colors[0])),
      bottom(Channels(shape.fill.colors[2])),
      dithered(reach > 0.5f || !plain || (shape.borderWidth > 0 && !Plain(shape.border))) {
  // It has no dents: what holds the first and the last row holds those between.
  const int count = part.right - part.left;
  const auto holds = [&](int y) {
    const Inner inner = InnerOf(shape.rect, shape.radii, rim, toLocal, part.left, y, count);
    return inner.first == 0 && inner.end == count;
  };
  inside = holds(part.top) && holds(part.bottom - 1);
}

bool ShapeSpans::RowPainter::RowsAreAlike() const { return inside && plain && !dithered; }

ShapeSpans::RowPainter::Pixel ShapeSpans::RowPainter::UniformColor(int y) const {
  if (plain) return top;
  const float height = toLocal.m[4] * (static_cast<float>(y) + 0.5f) + toLocal.m[5];
  const float down = std::clamp((height - shape.rect.y) / shape.rect.height, 0.0f, 1.0f);
  Pixel color;
  for (int c = 0; c < 4; c++) color[c] = top[c] + (bottom[c] - top[c]) * down;
  return color;
}

void ShapeSpans::RowPainter::PaintRim(int x, int y, int count, uint32_t* pixels) const {
  if (count <= 0) return;
  Spans::Places places;
  Spans::Locate(toLocal, x, y, count, places);
  float distance[Spans::MaxLength], coverage[Spans::MaxLength];
  Distance(shape.rect, shape.radii, pixelsPerUnit, places, count, distance);
  Cover(reach, opacity, distance, count, coverage);
  if (shape.borderWidth <= 0 && uniform)
    return StoreMixed({}, UniformColor(y), coverage, dithered, x, y, count, pixels);
  Colors colors;
  Evaluate(shape.fill, shape.rect, places, count, colors);
  if (shape.borderWidth > 0) PaintBorder(shape, pixelsPerUnit, places, distance, count, colors);
  for (auto& channel : colors.channel) {
    for (int i = 0; i < count; i++) channel[i] *= coverage[i];
  }
  Store(colors, dithered, x, y, count, pixels);
}

// Without border and outline.
void ShapeSpans::RowPainter::PaintInner(int x, int y, int count, uint32_t* pixels) const {
  if (count <= 0) return;
  if (uniform) {
    // The fine pattern makes eight different pixels of one colour.
    constexpr float whole[Dither::Side] = {1, 1, 1, 1, 1, 1, 1, 1};
    uint32_t pattern[Dither::Side];
    StoreMixed({}, Faded(UniformColor(y), opacity), whole, dithered, x, y, Dither::Side, pattern);
    int i = 0;
    for (; i + Dither::Side <= count; i += Dither::Side) std::copy_n(pattern, Dither::Side, pixels + i);
    std::copy_n(pattern, count - i, pixels + i);
    return;
  }
  Spans::Places places;
  Spans::Locate(toLocal, x, y, count, places);
  const Way way = WayOf(shape.fill);
  if (way != Way::FourColors) {
    float parts[Spans::MaxLength];
    Walk(way, shape.rect, places, count, parts);
    const Color& end = shape.fill.colors[way == Way::Down ? 2 : 1];
    return StoreMixed(Faded(Channels(shape.fill.colors[0]), opacity), Faded(Channels(end), opacity), parts,
                      dithered, x, y, count, pixels);
  }
  Colors colors;
  Evaluate(shape.fill, shape.rect, places, count, colors);
  for (auto& channel : colors.channel) {
    for (int i = 0; i < count; i++) channel[i] *= opacity;
  }
  Store(colors, dithered, x, y, count, pixels);
}

void ShapeSpans::RowPainter::Paint(int x, int y, int count, uint32_t* pixels) const {
  if (inside) return PaintInner(x, y, count, pixels);
  const Inner inner = InnerOf(shape.rect, shape.radii, rim, toLocal, x, y, count);
  PaintRim(x, y, inner.first, pixels);
  PaintInner(x + inner.first, y, inner.end - inner.first, pixels + inner.first);
  PaintRim(x + inner.end, y, count - inner.end, pixels + inner.end);
}
