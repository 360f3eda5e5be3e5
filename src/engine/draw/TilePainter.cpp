#include "engine/draw/TilePainter.h"

#include "engine/draw/MaterialSpans.h"
#include "engine/draw/ShapeSpans.h"

namespace {

bool Plain(const std::array<Color, 4>& colors) {
  return colors[0] == colors[1] && colors[0] == colors[2] && colors[0] == colors[3];
}

bool Vertical(const std::array<Color, 4>& colors) { return colors[0] == colors[1] && colors[2] == colors[3]; }

// Mixed before the alpha is multiplied in.
void SpreadColors(const std::array<Color, 4>& colors, const Matrix& toUnit, bool clamped, int x, int y,
                  int count, uint32_t* pixels) {
  Spans::Places places;
  Spans::Locate(toUnit, x, y, count, places);
  if (clamped) {
    for (int i = 0; i < count; i++) {
      places.x[i] = std::min(1.0f, std::max(0.0f, places.x[i]));
      places.y[i] = std::min(1.0f, std::max(0.0f, places.y[i]));
    }
  }
  float alpha[Spans::MaxLength];
  const auto spread = [&](float Color::*channel, float* values) {
    const float first = colors[0].*channel, right = colors[1].*channel - first,
                down = colors[2].*channel - first, twist = colors[3].*channel - first - right - down;
    for (int i = 0; i < count; i++) {
      const float value = first + right * places.x[i] + (down + twist * places.x[i]) * places.y[i];
      values[i] = std::min(1.0f, std::max(0.0f, value));
    }
  };
  spread(&Color::a, alpha);
  for (int i = 0; i < count; i++)
    pixels[i] = static_cast<uint32_t>(static_cast<int>(alpha[i] * 255 + 0.5f)) << 24;
  constexpr std::pair<float Color::*, int> channels[] = {{&Color::r, 16}, {&Color::g, 8}, {&Color::b, 0}};
  for (const auto& [channel, shift] : channels) {
    float values[Spans::MaxLength];
    spread(channel, values);
    for (int i = 0; i < count; i++) {
      pixels[i] |= static_cast<uint32_t>(static_cast<int>(values[i] * alpha[i] * 255 + 0.5f)) << shift;
    }
  }
}

// The picture falls on the screen pixel for pixel, but for a shift of less than one.
bool AtOwnSize(const FramePlan::Command& command, const Quad& quad) {
  const Matrix& matrix = command.toScreen;
  constexpr float Near = 0.05f;
  return command.texture.pixels && matrix.IsUpright() &&
         std::abs(quad.rect.width * matrix.m[0] - quad.uv.width * static_cast<float>(command.texture.width)) <
             Near &&
         std::abs(quad.rect.height * matrix.m[4] -
                  quad.uv.height * static_cast<float>(command.texture.height)) < Near;
}

}  // namespace

void TilePainter::Paint(const Piece& piece) {
  opacity = piece.command->source->opacity;
  hides = piece.hides && opacity >= 1;
  PaintPiece(piece);
}

void TilePainter::PaintWhole(const Piece& piece) {
  opacity = 1;
  hides = piece.hides;
  PaintPiece(piece);
}

void TilePainter::PaintPiece(const Piece& piece) {
  const Command& command = *piece.command;
  part = command.bounds.Intersection(pixels.place);
  switch (command.kind) {
    case DisplayList::Kind::Quads:
    case DisplayList::Kind::Backdrop:
      for (const Quad& quad : piece.quads) PaintQuad(command, quad);
      break;
    case DisplayList::Kind::Shape:
      PaintShape(command);
      break;
    case DisplayList::Kind::Mesh:
      PaintMesh(command);
      break;
  }
}

void TilePainter::PaintQuad(const Command& command, const Quad& quad) {
  const Rect& rect = quad.rect;
  if (rect.Empty() || CopyQuad(command, quad)) return;
  std::array<Vec2, 4> corners{
      command.toScreen * Vec2{rect.x, rect.y}, command.toScreen * Vec2{rect.Right(), rect.y},
      command.toScreen * Vec2{rect.Right(), rect.Bottom()}, command.toScreen * Vec2{rect.x, rect.Bottom()}};
  Matrix toLocal = command.toLocal;
  if (command.source->snap && AtOwnSize(command, quad)) {
    Vec2 whole{std::round(corners[0].x), std::round(corners[0].y)};
    Vec2 shift = whole - corners[0];
    for (Vec2& corner : corners) corner += shift;
    toLocal = toLocal * Matrix::Move(-shift);
  }
  // Corners run top left, top right, bottom right, bottom left; so do the edges from top to left.
  unsigned soft = (quad.softEdges & Quad::Top ? 1 : 0) | (quad.softEdges & Quad::Right ? 2 : 0) |
                  (quad.softEdges & Quad::Bottom ? 4 : 0) | (quad.softEdges & Quad::Left ? 8 : 0);
  ConvexArea area(corners, soft);
  if (!area.Bounds().Overlaps(part)) return;
  Matrix toUnit =
      Matrix{{1 / rect.width, 0, -rect.x / rect.width, 0, 1 / rect.height, -rect.y / rect.height, 0, 0, 1}} *
      toLocal;
  Matrix toUv = Matrix{{quad.uv.width, 0, quad.uv.x, 0, quad.uv.height, quad.uv.y, 0, 0, 1}} * toUnit;
  PaintFacet(command, {area, toUnit, toUv, quad.colors});
}

// Letters at their own size: plain rows of pixels. False for all else.
bool TilePainter::CopyQuad(const Command& command, const Quad& quad) {
  const DisplayList::Command& source = *command.source;
  if (!source.snap || source.repeat || command.material || !Vertical(quad.colors) ||
      !AtOwnSize(command, quad)) {
    return false;
  }
  const Texture::Level& texture = command.texture;
  const auto width = static_cast<float>(texture.width), height = static_cast<float>(texture.height);
  const Rect texels{quad.uv.x * width, quad.uv.y * height, quad.uv.width * width, quad.uv.height * height};
  const PixelRect from = PixelRect::Nearest(texels);
  constexpr float Near = 1.0f / 32;
  if (std::abs(texels.x - static_cast<float>(from.left)) > Near ||
      std::abs(texels.y - static_cast<float>(from.top)) > Near ||
      !PixelRect{0, 0, texture.width, texture.height}.Holds(from)) {
    return false;
  }
  const Vec2 corner = command.toScreen * quad.rect.Position();
  const int left = static_cast<int>(std::round(corner.x)), top = static_cast<int>(std::round(corner.y));
  const PixelRect area =
      PixelRect{left, top, left + from.right - from.left, top + from.bottom - from.top}.Intersection(part);
  const int count = area.right - area.left;
  if (count <= 0) return true;
  const bool plain = quad.colors[0] == quad.colors[2];
  const auto colorAt = [&](float down) {
    const Color color = plain ? quad.colors[0] : ::Mix(quad.colors[0], quad.colors[2], down);
    return color.WithAlpha(color.a * opacity).Premultiplied();
  };
  uint32_t color = colorAt(0), row[Spans::MaxLength];
  for (int y = area.top; y < area.bottom; y++) {
    const size_t first =
        static_cast<size_t>(from.top + y - top) * texture.width + from.left + area.left - left;
    if (plain && color == 0xffffffff && command.mask < 0) {
      Mix(command, area.left, y, count, texture.pixels + first);
      continue;
    }
    std::copy_n(texture.pixels + first, count, row);
    if (!plain) {
      color = colorAt((static_cast<float>(y - top) + 0.5f) / static_cast<float>(from.bottom - from.top));
    }
    Spans::Multiply(row, color, count);
    Finish(command, area.left, y, count, row);
  }
  return true;
}

void TilePainter::PaintMesh(const Command& command) {
  uint32_t first = command.source->firstIndex;
  for (uint32_t i = first; i < first + command.source->indexCount; i += 3) PaintTriangle(command, i);
}

void TilePainter::PaintTriangle(const Command& command, uint32_t firstIndex) {
  const uint32_t* index = &plan.list.indices[firstIndex];
  const Vec2* points = &plan.mesh.points[command.source->first];
  const Vertex* vertices = &plan.list.vertices[command.source->first];
  std::array<Vec2, 3> corners{points[index[0]], points[index[1]], points[index[2]]};
  ConvexArea area(corners, plan.mesh.edges[firstIndex / 3]);
  if (!area.Bounds().Overlaps(part)) return;
  Vec2 across = corners[1] - corners[0], down = corners[2] - corners[0];
  Matrix toUnit = Matrix{{across.x, down.x, corners[0].x, across.y, down.y, corners[0].y, 0, 0, 1}}.Inverse();
  const Vertex &a = vertices[index[0]], &b = vertices[index[1]], &c = vertices[index[2]];
  Vec2 uvAcross = b.uv - a.uv, uvDown = c.uv - a.uv;
  Matrix toUv = Matrix{{uvAcross.x, uvDown.x, a.uv.x, uvAcross.y, uvDown.y, a.uv.y, 0, 0, 1}} * toUnit;
  // The fourth corner completes the triangle to a parallelogram, which keeps the spread of colours linear.
  Color fourth{b.color.r + c.color.r - a.color.r, b.color.g + c.color.g - a.color.g,
               b.color.b + c.color.b - a.color.b, b.color.a + c.color.a - a.color.a};
  PaintFacet(command, {area, toUnit, toUv, {a.color, b.color, c.color, fourth}});
}

void TilePainter::PaintFacet(const Command& command, const Facet& facet) {
  bool plain = Plain(facet.colors);
  uint32_t color = facet.colors[0].WithAlpha(facet.colors[0].a * opacity).Premultiplied();
  const uint32_t share = static_cast<uint32_t>(std::clamp(opacity, 0.0f, 1.0f) * 255 + 0.5f) * 0x01010101u;
  Matrix toTexels;
  if (command.texture.pixels) toTexels = Spans::ToTexels(command.texture, facet.toUv);
  bool clamped = command.kind == DisplayList::Kind::Quads;
  uint32_t source[Spans::MaxLength], shades[Spans::MaxLength];

  PixelRect rows = facet.area.Bounds().Intersection(part);
  const bool whole = facet.area.Holds(rows);
  for (int y = rows.top; y < rows.bottom; y++) {
    const ConvexArea::Row row = whole ? ConvexArea::Row{rows.left, rows.right, rows.left, rows.right}
                                      : facet.area.RowAt(y, rows.left, rows.right);
    int count = row.right - row.left;
    if (count <= 0) continue;
    if (command.texture.pixels) {
      Spans::Sample(command.texture, toTexels, command.source->repeat, row.left, y, count, source);
    } else {
      std::fill_n(source, count, 0xffffffffu);
    }
    if (command.material) MaterialSpans::Apply(*command.material, facet.toUv, row.left, y, count, source);
    if (plain) {
      Spans::Multiply(source, color, count);
    } else {
      SpreadColors(facet.colors, facet.toUnit, clamped, row.left, y, count, shades);
      Spans::Multiply(source, shades, count);
      Spans::Multiply(source, share, count);
    }
    auto smooth = [&](int from, int to) {
      for (int x = from; x < to; x++) {
        uint8_t coverage = facet.area.Coverage(x, y);
        Spans::Cover(source + (x - row.left), &coverage, 1);
      }
    };
    smooth(row.left, row.innerLeft);
    smooth(row.innerRight, row.right);
    Finish(command, row.left, y, count, source);
  }
}

void TilePainter::PaintShape(const Command& command) {
  uint32_t source[Spans::MaxLength];
  const int count = part.right - part.left;
  if (count <= 0) return;
  const Rect& rect = command.shape->rect;
  const Matrix toUv =
      Matrix::Scale({1 / rect.width, 1 / rect.height}) * Matrix::Move(-rect.Position()) * command.toLocal;
  const ShapeSpans::RowPainter painter(*command.shape, command.toLocal, command.pixelsPerUnit, opacity, part);
  const bool same = painter.RowsAreAlike() && !command.material && command.mask < 0;
  for (int y = part.top; y < part.bottom; y++) {
    if (!same || y == part.top) painter.Paint(part.left, y, count, source);
    if (command.material) MaterialSpans::Apply(*command.material, toUv, part.left, y, count, source);
    Finish(command, part.left, y, count, source);
  }
}

void TilePainter::Finish(const Command& command, int x, int y, int count, uint32_t* source) {
  if (command.mask >= 0) MaskRow(command.mask, x, y, count, source);
  Mix(command, x, y, count, source);
}

void TilePainter::Mix(const Command& command, int x, int y, int count, const uint32_t* source) {
  uint32_t* frame = pixels.At(x, y);
  if (hides) {
    std::copy_n(source, count, frame);
    return;
  }
  command.source->blend == Blend::Additive ? Spans::Add(frame, source, count)
                                           : Spans::Blend(frame, source, count);
}

void TilePainter::MaskRow(int index, int x, int y, int count, uint32_t* source) {
  for (; index >= 0; index = plan.masks[index].outer) {
    const FramePlan::Mask& mask = plan.masks[index];
    const Corners& radii = mask.source->radii;
    const auto inner =
        ShapeSpans::InnerOf(mask.source->rect, radii, 1 / mask.pixelsPerUnit, mask.toLocal, x, y, count);
    const bool whole = inner.first == 0 && inner.end == count;
    if (whole && !mask.texture.pixels && !mask.source->inverted) continue;
    uint8_t coverage[Spans::MaxLength];
    std::fill_n(coverage, count, 255);
    const auto outline = [&](int from, int to) {
      if (from >= to) return;
      Spans::Places places;
      Spans::Locate(mask.toLocal, x + from, y, to - from, places);
      float distance[Spans::MaxLength];
      ShapeSpans::Distance(mask.source->rect, radii, mask.pixelsPerUnit, places, to - from, distance);
      for (int i = from; i < to; i++) {
        const float inside = std::min(1.0f, std::max(0.0f, 0.5f - distance[i - from]));
        coverage[i] = static_cast<uint8_t>(inside * 255 + 0.5f);
      }
    };
    outline(0, inner.first);
    outline(inner.end, count);
    if (mask.texture.pixels) {
      uint32_t texels[Spans::MaxLength];
      uint8_t alphas[Spans::MaxLength];
      Spans::Sample(mask.texture, mask.toTexels, false, x, y, count, texels);
      for (int i = 0; i < count; i++) alphas[i] = static_cast<uint8_t>(texels[i] >> 24);
      Spans::Multiply(coverage, alphas, count);
    }
    if (mask.source->inverted) {
      for (int i = 0; i < count; i++) coverage[i] = static_cast<uint8_t>(255 - coverage[i]);
    }
    Spans::Cover(source, coverage, count);
  }
}
