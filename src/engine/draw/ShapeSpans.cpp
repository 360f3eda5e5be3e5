#include "engine/draw/ShapeSpans.h"

namespace {

// Premultiplied colours, a channel at a time.
struct Colors {
  float channel[4][Spans::MaxLength];  // b, g, r, a as in the pixels
};

std::array<float, 4> Channels(const Color& color) {
  return {color.b * color.a, color.g * color.a, color.r * color.a, color.a};
}

bool Plain(const Fill& fill) {
  return fill.colors[0] == fill.colors[1] &&
         (fill.radial || (fill.colors[0] == fill.colors[2] && fill.colors[0] == fill.colors[3]));
}

void Evaluate(const Fill& fill, const Rect& rect, const Spans::Places& places, int count, Colors& colors) {
  std::array<float, 4> first = Channels(fill.colors[0]), second = Channels(fill.colors[1]);
  if (Plain(fill)) {
    for (int c = 0; c < 4; c++) std::fill_n(colors.channel[c], count, first[c]);
    return;
  }
  float across[Spans::MaxLength], down[Spans::MaxLength];
  for (int i = 0; i < count; i++) {
    across[i] = std::min(1.0f, std::max(0.0f, (places.x[i] - rect.x) / rect.width));
    down[i] = std::min(1.0f, std::max(0.0f, (places.y[i] - rect.y) / rect.height));
  }
  if (fill.radial) {
    float outwards[Spans::MaxLength];
    for (int i = 0; i < count; i++) {
      float x = across[i] * 2 - 1, y = down[i] * 2 - 1;
      outwards[i] = std::min(1.0f, std::sqrt(x * x + y * y));
    }
    for (int c = 0; c < 4; c++) {
      for (int i = 0; i < count; i++) colors.channel[c][i] = first[c] + (second[c] - first[c]) * outwards[i];
    }
    return;
  }
  std::array<float, 4> third = Channels(fill.colors[2]), fourth = Channels(fill.colors[3]);
  if (first == second && third == fourth && down[0] == down[count - 1]) {  // one colour all along this row
    for (int c = 0; c < 4; c++) std::fill_n(colors.channel[c], count, std::lerp(first[c], third[c], down[0]));
    return;
  }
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
  static constexpr int Side = 8;
  float rows[Side][Spans::MaxLength + Side];

  Dither() {
    static constexpr uint8_t order[Side][Side] = {
        {0, 32, 8, 40, 2, 34, 10, 42},    {48, 16, 56, 24, 50, 18, 58, 26}, {12, 44, 4, 36, 14, 46, 6, 38},
        {60, 28, 52, 20, 62, 30, 54, 22}, {3, 35, 11, 43, 1, 33, 9, 41},    {51, 19, 59, 27, 49, 17, 57, 25},
        {15, 47, 7, 39, 13, 45, 5, 37},   {63, 31, 55, 23, 61, 29, 53, 21}};
    for (int y = 0; y < Side; y++) {
      for (int x = 0; x < Spans::MaxLength + Side; x++) {
        rows[y][x] = (static_cast<float>(order[y][x % Side]) + 0.5f) / (Side * Side);
      }
    }
  }
  const float* At(int x, int y) const { return rows[y & (Side - 1)] + (x & (Side - 1)); }
};

void Store(const Colors& colors, bool dithered, int x, int y, int count, uint32_t* pixels) {
  static const Dither dither;
  static const std::vector<float> half(Spans::MaxLength, 0.5f);
  const float* rounding = dithered ? dither.At(x, y) : half.data();
  for (int i = 0; i < count; i++) {
    uint32_t pixel = 0;
    for (int c = 0; c < 4; c++) {
      pixel |= static_cast<uint32_t>(static_cast<int>(colors.channel[c][i] * 255 + rounding[i])) << (8 * c);
    }
    pixels[i] = pixel;
  }
}

// The shape is convex: when both ends of a row lie well inside, all of it does.
bool Inside(const Shape& shape, float pixelsPerUnit, float rim, const Spans::Places& places, int count) {
  Spans::Places ends;
  ends.x[0] = places.x[0], ends.x[1] = places.x[count - 1];
  ends.y[0] = places.y[0], ends.y[1] = places.y[count - 1];
  float distance[2];
  ShapeSpans::Distance(shape.rect, shape.radii, pixelsPerUnit, ends, 2, distance);
  return std::max(distance[0], distance[1]) < -rim - 0.5f;
}

void Fade(Colors& colors, float opacity, int count) {
  for (auto& channel : colors.channel) {
    for (int i = 0; i < count; i++) channel[i] *= opacity;
  }
}

// Mixes the border in, and fades what lies outside.
void PaintRim(const Shape& shape, float pixelsPerUnit, float opacity, const Spans::Places& places, int count,
              Colors& colors) {
  float distance[Spans::MaxLength], coverage[Spans::MaxLength];
  ShapeSpans::Distance(shape.rect, shape.radii, pixelsPerUnit, places, count, distance);
  if (shape.borderWidth > 0) {
    Colors border;
    Evaluate(shape.border, shape.rect, places, count, border);
    float width = shape.borderWidth * pixelsPerUnit;
    for (int c = 0; c < 4; c++) {
      for (int i = 0; i < count; i++) {
        float rim = std::min(1.0f, std::max(0.0f, distance[i] + width + 0.5f));
        colors.channel[c][i] += (border.channel[c][i] - colors.channel[c][i]) * rim;
      }
    }
  }
  float reach = shape.softness * pixelsPerUnit;
  if (reach > 0.5f) {
    for (int i = 0; i < count; i++) {
      float part = std::min(1.0f, std::max(0.0f, 0.5f - distance[i] / (2 * reach)));
      coverage[i] = part * part * (3 - 2 * part) * opacity;
    }
  } else {
    for (int i = 0; i < count; i++) {
      coverage[i] = std::min(1.0f, std::max(0.0f, 0.5f - distance[i])) * opacity;
    }
  }
  for (int c = 0; c < 4; c++) {
    for (int i = 0; i < count; i++) colors.channel[c][i] *= coverage[i];
  }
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

void ShapeSpans::Paint(const Shape& shape, const Matrix& toLocal, float pixelsPerUnit, float opacity, int x,
                       int y, int count, uint32_t* pixels) {
  Spans::Places places;
  Spans::Locate(toLocal, x, y, count, places);
  Colors colors;
  Evaluate(shape.fill, shape.rect, places, count, colors);

  float reach = shape.softness * pixelsPerUnit, border = shape.borderWidth * pixelsPerUnit;
  bool soft = reach > 0.5f;
  if (Inside(shape, pixelsPerUnit, std::max(border, reach), places, count)) {
    if (opacity < 1) Fade(colors, opacity, count);
  } else {
    PaintRim(shape, pixelsPerUnit, opacity, places, count, colors);
  }
  bool dithered = soft || !Plain(shape.fill) || (shape.borderWidth > 0 && !Plain(shape.border));
  Store(colors, dithered, x, y, count, pixels);
}
