/*
 * Turns a recorded display list into commands placed on the screen, with pixel bounds, an inverse
 * transform, a texture level and a hash. The constructor places the list's masks first, because
 * commands take in their bounds and hashes, and then sends each command through AddCommand to the
 * Place method of its kind. A Place method drops a command by leaving its bounds empty. What it
 * learns about opaque pixels goes into `solid` and `alphas`, from which CoverOf later tells
 * whether a part of the screen is hidden, changed or left alone.
 */
#include "engine/draw/FramePlan.h"

#include "engine/draw/Hash.h"
#include "engine/draw/Rasterizer.h"
#include "engine/draw/Spans.h"

namespace {

// Screen pixels a unit, near the middle of `rect`.
float PixelsPerUnit(const Matrix& matrix, const Rect& rect) {
  // The determinant is the factor by which areas grow, so its root is a mean scale of lengths:
  // stretched by 2 one way and 8 the other, a unit counts as 4 pixels.
  if (matrix.IsAffine()) return std::sqrt(std::abs(matrix.Determinant()));
  // In perspective the scale differs from point to point: there areas grow by the determinant over
  // the cube of the depth.
  float depth = matrix.Depth(rect.Center());
  return std::sqrt(std::abs(matrix.Determinant() / (depth * depth * depth)));
}

// Texels that fall on one pixel when `uv` of the texture fills `rect`.
float TexelsPerPixel(const Texture& texture, const Rect& uv, const Rect& rect, float pixelsPerUnit) {
  // Compares areas and takes the root: all of a 256 x 256 texture on 64 x 64 units at 2 pixels a
  // unit is 65536 texels on 16384 pixels, so 2. The area of `uv` is taken without its sign, as
  // mirrored pictures have negative sizes.
  float texels = std::abs(uv.width * uv.height) * static_cast<float>(texture.Width()) *
                 static_cast<float>(texture.Height());
  float pixels = rect.width * rect.height * pixelsPerUnit * pixelsPerUnit;
  return pixels > 0 ? std::sqrt(texels / pixels) : 1;
}

// Depth changes linearly over the plane, so its least value within the rectangle is at a corner.
// Points at or behind depth 0 would divide by zero or come out flipped, and Bounds would mean
// nothing.
bool InFront(const Matrix& matrix, const Rect& rect) {
  constexpr float Nearest = 0.01f;
  return matrix.IsAffine() || std::min({matrix.Depth({rect.x, rect.y}), matrix.Depth({rect.Right(), rect.y}),
                                        matrix.Depth({rect.x, rect.Bottom()}),
                                        matrix.Depth({rect.Right(), rect.Bottom()})}) > Nearest;
}

// A false answer makes AddCommand set `fades`, so that nothing under the command counts as hidden.
bool KeepsOutline(const Material* material) {
  return !material || (material->cutoff <= 0 && material->mask <= 0);
}

// Pixels that lie wholly inside; of a turned rectangle, those between the inner ends of its sides.
PixelRect Inside(const Matrix& matrix, const Rect& rect) {
  if (matrix.IsUpright()) return PixelRect::Covered(matrix.Bounds(rect));
  // Takes the inner end of each side, which may give less than the true inside but not more. A
  // square turned by 45 degrees has its top left and bottom right corners at the same x, so left
  // equals right and nothing counts as inside.
  const Vec2 topLeft = matrix * rect.Position(), topRight = matrix * Vec2{rect.Right(), rect.y},
             bottomLeft = matrix * Vec2{rect.x, rect.Bottom()},
             bottomRight = matrix * Vec2{rect.Right(), rect.Bottom()};
  const float left = std::max(topLeft.x, bottomLeft.x), top = std::max(topLeft.y, topRight.y);
  const float right = std::min(topRight.x, bottomRight.x), bottom = std::min(bottomLeft.y, bottomRight.y);
  if (left >= right || top >= bottom) return {};
  return PixelRect::Covered({left, top, right - left, bottom - top});
}

}  // namespace

// Adds field by field, because the struct ends in padding bytes after `softEdges` whose values are
// not defined.
void AddQuad(Hash& hash, const Quad& quad) {
  hash.AddBytes(quad.rect);
  hash.AddBytes(quad.uv);
  hash.AddBytes(quad.colors);
  hash.Add(quad.softEdges);
}

FramePlan::FramePlan(const DisplayList& list, size_t count, const Matrix& view, int width, int height,
                     std::span<const BackdropPicture> backdrops)
    : list(list), screen{0, 0, width, height}, backdrops(backdrops) {
  // Without this room a later push_back could move the quads and masks, and leave earlier commands
  // pointing at freed memory.
  backdropQuads.reserve(backdrops.size());  // commands point into them
  backdropMasks.reserve(backdrops.size());
  commands.reserve(count);
  masks.reserve(list.masks.size() + backdrops.size());
  // Keeps the list's order, so a mask index in a command fits `masks` as well. Masks made for
  // backdrops are appended behind these.
  for (const DisplayList::MaskEntry& entry : list.masks) AddMask(entry, view);
  mesh.points.resize(list.vertices.size());
  mesh.edges.resize(list.indices.size() / 3);
  for (size_t i = 0; i < count; i++) AddCommand(list.commands[i], view);
}

void FramePlan::AddMask(const DisplayList::MaskEntry& entry, const Matrix& view) {
  const ::Mask& source = entry.mask;
  Matrix toScreen = view * source.transform;
  float pixelsPerUnit = PixelsPerUnit(toScreen, source.rect);
  Mask mask{.source = &source,
            .toLocal = toScreen.Inverse(),
            .pixelsPerUnit = pixelsPerUnit,
            .outer = entry.outer,
            .bounds = screen};
  // An inverted mask lets through what lies outside its rectangle, so its bounds stay the whole
  // screen. The others get empty bounds if a corner is too near or behind the viewer, and
  // AddCommand then drops the commands under them.
  if (!source.inverted) {
    mask.bounds = InFront(toScreen, source.rect)
                      ? PixelRect::Touched(toScreen.Bounds(source.rect).Grown(0.5f)).Intersection(screen)
                      : PixelRect{};
  }
  Hash hash;
  hash.AddBytes(toScreen);
  hash.AddBytes(source.rect);
  hash.AddBytes(source.radii);
  hash.Add(source.inverted);
  if (source.texture) {
    mask.texture =
        source.texture->LevelFor(TexelsPerPixel(*source.texture, source.uv, source.rect, pixelsPerUnit));
    const Rect &uv = source.uv, &rect = source.rect;
    // Read from right to left: move the rectangle to the origin, scale it to the size of `uv`,
    // move it to its place there. With a rect from x = 10, 20 wide, and a uv from 0, 0.5 wide, x =
    // 20 becomes 10 and then 0.25.
    const Matrix toUv = Matrix::Move(uv.Position()) *
                        Matrix::Scale({uv.width / rect.width, uv.height / rect.height}) *
                        Matrix::Move(-rect.Position());
    mask.toTexels = Spans::ToTexels(mask.texture, toUv * mask.toLocal);
    hash.Add(source.texture->Version());
    hash.AddBytes(source.uv);
  }
  // The outer mask must be placed already. Its own bounds and hash took in those of the mask round
  // it, so one step covers the whole chain.
  if (entry.outer >= 0) {
    mask.bounds = mask.bounds.Intersection(masks[entry.outer].bounds);
    hash.Add(masks[entry.outer].hash);
  }
  mask.hash = hash.Value();
  masks.push_back(mask);
}

void FramePlan::AddCommand(const DisplayList::Command& source, const Matrix& view) {
  Command command{.kind = source.kind,
                  .source = &source,
                  .toScreen = view * source.transform,
                  .clip = PixelRect::Nearest(view.Bounds(source.clip)).Intersection(screen)};
  if (source.material >= 0) command.material = &list.materials[source.material];
  command.mask = source.mask;
  if (command.mask >= 0) command.clip = command.clip.Intersection(masks[command.mask].bounds);
  command.bounds = command.clip;
  const bool adds = source.blend == Blend::Additive;
  // Additive commands too faint to change a pixel are dropped here, while normal ones go only at
  // an opacity of 0.
  if (command.bounds.Empty() || source.opacity <= (adds ? unseen : 0)) return;
  Texture* texture = source.texture.get();
  switch (source.kind) {
    case DisplayList::Kind::Quads:
      command.quads = {&list.quads[source.first], source.count};
      PlaceQuads(command, texture);
      break;
    case DisplayList::Kind::Shape:
      PlaceShape(command);
      break;
    case DisplayList::Kind::Mesh:
      PlaceMesh(command, texture);
      break;
    case DisplayList::Kind::Backdrop:
      PlaceBackdrop(command);
      break;
  }
  if (command.bounds.Empty()) return;
  command.toLocal = command.toScreen.Inverse();
  // Inverse returns all zeros for a plane without area on the screen, and no pixel could be mapped
  // back through that.
  if (command.toLocal.m[8] == 0 && command.toLocal.m[0] == 0) return;  // seen edge-on
  // What isn't seen yet is one group, however much of it will be.
  if (!adds) command.opacity = source.opacity < unseen ? unseen / 2 : std::min(1.0f, source.opacity);
  // Joins what PlaceQuads found and does not replace it. An opacity below 1 is no reason to fade
  // here, as neighbours that share it are faded as one picture and may still hide each other.
  command.fades |= adds || command.mask >= 0 || !KeepsOutline(command.material);
  if (command.fades) command.solid = {};
  // The Place methods work out `solid` from the geometry alone, so the clip has to be applied
  // here.
  command.solid = command.solid.Intersection(command.bounds);
  command.hash = HashCommand(command);
  commands.push_back(command);
}

void FramePlan::PlaceQuads(Command& command, Texture* texture) {
  // Starts from the first quad, which exists because DisplayList::AddQuads records no empty
  // command.
  Rect box = command.quads[0].rect;
  for (const Quad& quad : command.quads) {
    float left = std::min(box.x, quad.rect.x), top = std::min(box.y, quad.rect.y);
    box = {left, top, std::max(box.Right(), quad.rect.Right()) - left,
           std::max(box.Bottom(), quad.rect.Bottom()) - top};
  }
  if (!InFront(command.toScreen, box)) {
    command.bounds = {};
    return;
  }
  command.pixelsPerUnit = PixelsPerUnit(command.toScreen, box);
  command.bounds = command.bounds.Intersection(PixelRect::Touched(command.toScreen.Bounds(box).Grown(1)));
  if (command.bounds.Empty()) return;
  const Quad& quad = command.quads[0];
  if (texture) {
    float texels = 1e9f;  // the largest quad decides: among particles there are always some of almost no size
    for (const Quad& one : command.quads)
      texels = std::min(texels, TexelsPerPixel(*texture, one.uv, one.rect, command.pixelsPerUnit));
    command.texture = texture->LevelFor(texels);
  }
  bool opaque = std::all_of(quad.colors.begin(), quad.colors.end(), [](const Color& c) { return c.a >= 1; });
  // `solid` and `alphas` describe one quad only. With several, both stay unset.
  if (command.quads.size() > 1) return;
  command.fades = !opaque;
  if (!texture && opaque) command.solid = Inside(command.toScreen, quad.rect);
  // A text's picture takes new letters without notice.
  const bool letter = command.source->snap && quad.uv != Quad{}.uv;
  constexpr int tile = Rasterizer::TileSize;
  const PixelRect& bounds = command.bounds;
  const bool large = bounds.right - bounds.left >= tile && bounds.bottom - bounds.top >= tile;
  const bool mirrored = quad.uv.width < 0 || quad.uv.height < 0;
  // CoverOf maps pixels to a plain rectangle within the texture. A mirrored uv would give that
  // rectangle a negative size, and a repeated one could run past the texture's edge.
  if (texture && large && !letter && !mirrored && !command.source->repeat) command.alphas = texture->Alphas();
}

FramePlan::Cover FramePlan::CoverOf(const Command& command, const PixelRect& part) const {
  // Plain colours and shapes are settled here by their solid pixels; the rest needs the picture's
  // alpha map.
  if (command.solid.Holds(part)) return Cover::Hides;
  const Rect pixels{static_cast<float>(part.left), static_cast<float>(part.top),
                    static_cast<float>(part.right - part.left), static_cast<float>(part.bottom - part.top)};
  if (!command.alphas || !InFront(command.toLocal, pixels)) return Cover::Changes;
  const Quad& quad = command.quads[0];
  const Rect &rect = quad.rect, &uv = quad.uv;
  // For a turned quad this is the box round the mapped part and so larger than it. An alpha that
  // holds for all of the box holds for the part too.
  const Rect place = command.toLocal.Bounds(pixels);
  const Vec2 scale{uv.width / rect.width, uv.height / rect.height};
  // With a rect from 0 to 100 that shows uv 0 to 1, a place from 25, 50 wide, gives a uv from
  // 0.25, 0.5 wide.
  const Rect shown{uv.x + (place.x - rect.x) * scale.x, uv.y + (place.y - rect.y) * scale.y,
                   place.width * scale.x, place.height * scale.y};
  using Alpha = AlphaMap::Alpha;
  const Alpha alpha = command.alphas->Within(shown, command.texture);
  if (alpha == Alpha::Clear) return Cover::Nothing;
  constexpr float slack = 1.0f / 256;  // as for pixels
  const bool inside = place.x >= rect.x - slack && place.y >= rect.y - slack &&
                      place.Right() <= rect.Right() + slack && place.Bottom() <= rect.Bottom() + slack;
  // Opaque texels hide only if the part lies within the quad and the clip and nothing mixes with
  // what is below. Failing one of these, the part counts as changed, which costs drawing but loses
  // no pixel.
  return alpha == Alpha::Opaque && inside && !command.fades && command.clip.Holds(part) ? Cover::Hides
                                                                                        : Cover::Changes;
}

void FramePlan::PlaceShape(Command& command) {
  command.shape = &list.shapes[command.source->first];
  const Shape& shape = *command.shape;
  // Softness spreads the rim outwards, so the test and the bounds must reach that far.
  Rect outline = shape.rect.Grown(shape.softness);
  if (!InFront(command.toScreen, outline)) {
    command.bounds = {};
    return;
  }
  command.pixelsPerUnit = PixelsPerUnit(command.toScreen, shape.rect);
  command.bounds = command.bounds.Intersection(PixelRect::Touched(command.toScreen.Bounds(outline).Grown(1)));
  auto opaque = [](const Fill& fill) {
    return std::all_of(fill.colors.begin(), fill.colors.end(), [](const Color& c) { return c.a >= 1; });
  };
  if (shape.softness <= 0 && opaque(shape.fill)) {
    const float border = opaque(shape.border) ? 0 : std::max(0.0f, shape.borderWidth);  // one sees through it
    // The rounding bites less than a third of the radius out of each side's corner.
    const Corners& radii = shape.radii;
    const float radius = std::max({radii.topLeft, radii.topRight, radii.bottomLeft, radii.bottomRight});
    // A corner's arc leaves 1 - 0.707, about 0.293, of its radius free along each side. With a
    // radius of 20 and a see-through border of 4 the inset is 4 + 0.3 * 16 = 8.8, so 100 x 60
    // shrinks to 82.4 x 42.4.
    const Rect inside = shape.rect.Grown(-border - 0.3f * std::max(0.0f, radius - border));
    if (!inside.Empty()) command.solid = Inside(command.toScreen, inside);
  }
}

void FramePlan::PlaceMesh(Command& command, Texture* texture) {
  const DisplayList::Command& source = *command.source;
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (uint32_t i = source.first; i < source.first + source.count; i++) {
    Vec2 point = command.toScreen * list.vertices[i].position;
    // Stored at the vertex's place in the whole list, while the mesh's indices count from its own
    // first vertex. Hence the offset by `source.first` further down.
    mesh.points[i] = point;
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  Rect box{low.x, low.y, high.x - low.x, high.y - low.y};
  // The points are in screen pixels already.
  command.pixelsPerUnit = 1;
  command.bounds = command.bounds.Intersection(PixelRect::Touched(box.Grown(1)));
  if (command.bounds.Empty()) return;

  const uint32_t* corners = &list.indices[source.firstIndex];
  std::vector<uint64_t> sides(source.indexCount);
  auto side = [&](uint32_t i) {
    uint32_t from = corners[i], to = corners[i % 3 == 2 ? i - 2 : i + 1];
    // The smaller index goes into the upper half, so that 1 to 2 and 2 to 1 give the same key.
    return static_cast<uint64_t>(std::min(from, to)) << 32 | std::max(from, to);
  };
  for (uint32_t i = 0; i < source.indexCount; i++) sides[i] = side(i);
  std::sort(sides.begin(), sides.end());
  for (uint32_t i = 0; i < source.indexCount; i++) {
    auto [first, last] = std::equal_range(sides.begin(), sides.end(), side(i));
    // A key found once belongs to an outer side. For triangles 0 1 2 and 2 1 3 the side 1-2 occurs
    // twice, so the first gets bits 0 and 2, which is 5, and the second bits 1 and 2, which is 6.
    // Vertices at the same position but with different indices do not count as shared.
    if (last - first == 1) mesh.edges[(source.firstIndex + i) / 3] |= static_cast<uint8_t>(1 << i % 3);
  }

  if (texture) {
    // The finest detail that any triangle shows decides.
    float texels = 1e9f;
    for (uint32_t i = 0; i < source.indexCount; i += 3) {
      auto area = [](Vec2 a, Vec2 b, Vec2 c) {
        return std::abs((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y));
      };
      const Vertex* all = &list.vertices[source.first];
      const Vec2* points = &mesh.points[source.first];
      float onScreen = area(points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]);
      float inTexture = area(all[corners[i]].uv, all[corners[i + 1]].uv, all[corners[i + 2]].uv) *
                        static_cast<float>(texture->Width()) * static_cast<float>(texture->Height());
      // Both areas are twice the triangle's, which cancels out. Slivers are left out, since
      // dividing by almost nothing gives no useful scale.
      if (onScreen > 0.01f) texels = std::min(texels, std::sqrt(inTexture / onScreen));
    }
    command.texture = texture->LevelFor(texels);
  }
}

void FramePlan::PlaceBackdrop(Command& command) {
  const DisplayList::Backdrop& source = list.backdrops[command.source->first];
  // The same index serves both arrays, so the pictures must come in the order of the list's
  // backdrops.
  const BackdropPicture& picture = backdrops[command.source->first];
  if (!picture.texture) {
    command.bounds = {};
    return;
  }
  Quad quad{.rect = source.area};
  // Places the area within the picture, which may be larger: an area from x = 140, 120 wide, in a
  // picture from 80, 240 wide, gets uv 0.25 and width 0.5.
  quad.uv = {(source.area.x - picture.area.x) / picture.area.width,
             (source.area.y - picture.area.y) / picture.area.height, source.area.width / picture.area.width,
             source.area.height / picture.area.height};
  backdropQuads.push_back(quad);
  command.kind = DisplayList::Kind::Quads;
  command.quads = {&backdropQuads.back(), 1};
  if (source.radii != Corners{}) {
    backdropMasks.push_back({.rect = source.area, .radii = source.radii});
    // A backdrop is recorded with an identity transform, so `toScreen` is the view itself. The
    // rounded mask goes inside the mask the command already had.
    AddMask({backdropMasks.back(), command.mask}, command.toScreen);
    // AddMask kept the address of the temporary entry's mask, which is gone after that call.
    masks.back().source = &backdropMasks.back();
    command.mask = static_cast<int>(masks.size()) - 1;
  }
  PlaceQuads(command, picture.texture.get());
}

// Clip, bounds and the opacity of normal blending are left out, so commands that differ only in
// these share a hash.
uint64_t FramePlan::HashCommand(const Command& command) const {
  const DisplayList::Command& source = *command.source;
  Hash hash;
  hash.AddBytes(command.toScreen);
  if (source.blend == Blend::Additive) hash.AddBytes(source.opacity);
  // Each value has its own bits, so that no two combinations run together: kind from 0, blend from
  // 8, snap at 16, repeat at 17.
  hash.Add(static_cast<uint64_t>(command.kind) | static_cast<uint64_t>(source.blend) << 8 |
           static_cast<uint64_t>(source.snap) << 16 | static_cast<uint64_t>(source.repeat) << 17);
  hash.Add(static_cast<uint64_t>(command.texture.width));
  // Asks the source's kind, since PlaceBackdrop has changed the command's to Quads. The recorded
  // command has no texture, so the picture's version stands in.
  if (source.kind == DisplayList::Kind::Backdrop) {
    hash.Add(backdrops[source.first].texture->Version());
  } else if (source.texture) {
    hash.Add(source.texture->Version());
  }
  if (command.mask >= 0) hash.Add(masks[command.mask].hash);
  if (command.material) {
    // Goes by field because the noise is a pointer: its version tells of new content, its address
    // would not.
    const Material& m = *command.material;
    for (float value : {m.greyscale, m.cutoff, m.edgeWidth, m.shine, m.shineWidth, m.mask})
      hash.AddBytes(value);
    for (const Color& color : {m.tint, m.edge, m.shineColor}) hash.AddBytes(color);
    hash.Add(m.noise ? m.noise->Version() : 0);
  }
  if (command.quads.size() == 1) AddQuad(hash, command.quads[0]);
  if (command.shape) {
    const Shape& shape = *command.shape;
    hash.AddBytes(shape.rect);
    hash.AddBytes(shape.radii);
    hash.AddBytes(shape.fill.colors);
    hash.AddBytes(shape.border.colors);
    hash.Add(shape.fill.radial | shape.border.radial << 1);
    hash.AddBytes(shape.borderWidth);
    hash.AddBytes(shape.softness);
  }
  if (command.kind == DisplayList::Kind::Mesh) {
    // Takes the vertices and indices themselves and not their place in the list, so a mesh keeps
    // its hash when others are recorded before it.
    for (uint32_t i = 0; i < source.count; i++) hash.AddBytes(list.vertices[source.first + i]);
    for (uint32_t i = 0; i < source.indexCount; i++) hash.Add(list.indices[source.firstIndex + i]);
  }
  return hash.Value();
}
