/*
 * Records drawing as commands that refer by index to shared arrays of quads, shapes, vertices and
 * the like. The Add methods go through Append, which stamps the command with the current clip,
 * mask and a copy of the material, and then store the geometry. The array's size before that store
 * becomes the command's `first`, so the two steps must keep their order. Clips and masks nest, and
 * whatever was pushed must be popped before Clear.
 */
#include "engine/draw/DisplayList.h"

#include <cassert>

void DisplayList::Clear() {
  assert(clips.empty() && currentMask < 0 && "a clip or mask was pushed and not popped");
  commands.clear();
  quads.clear();
  shapes.clear();
  vertices.clear();
  indices.clear();
  backdrops.clear();
  materials.clear();
  masks.clear();
}

void DisplayList::PushClip(const Rect& screen) {
  clips.push_back(clips.empty() ? screen : clips.back().Intersection(screen));
}

void DisplayList::PopClip() {
  assert(!clips.empty());
  clips.pop_back();
}

void DisplayList::PushMask(const Mask& mask) {
  // The entry stays after PopMask, since commands already recorded hold its index. An outer mask
  // thus stands before the masks within it, which FramePlan::AddMask relies on.
  masks.push_back({mask, currentMask});
  currentMask = static_cast<int>(masks.size()) - 1;
}

void DisplayList::PopMask() {
  assert(currentMask >= 0);
  currentMask = masks[currentMask].outer;
}

void DisplayList::AddQuads(const Paint& paint, std::span<const Quad> added) {
  if (added.empty()) return;
  Append(Kind::Quads, paint, quads.size(), added.size());
  quads.insert(quads.end(), added.begin(), added.end());
}

void DisplayList::AddShape(const Paint& paint, const Shape& shape) {
  // The shadow is a shape of its own, recorded first so that the real one is drawn over it. It
  // goes without the paint's material.
  if (shape.shadowColor.a > 0) {
    Append(Kind::Shape, paint, shapes.size(), 1).material = -1;
    shapes.push_back({.rect = shape.rect.Moved(shape.shadowOffset),
                      .radii = shape.radii,
                      .fill = Fill::Plain(shape.shadowColor),
                      .softness = shape.shadowRadius});
  }
  Append(Kind::Shape, paint, shapes.size(), 1);
  shapes.push_back(shape);
}

void DisplayList::AddMesh(const Paint& paint, std::span<const Vertex> points,
                          std::span<const uint32_t> corners) {
  if (corners.size() < 3) return;
  Command& command = Append(Kind::Mesh, paint, vertices.size(), points.size());
  command.firstIndex = static_cast<uint32_t>(indices.size());
  command.indexCount = static_cast<uint32_t>(corners.size() / 3 * 3);
  vertices.insert(vertices.end(), points.begin(), points.end());
  indices.insert(indices.end(), corners.begin(), corners.end());
}

void DisplayList::AddBackdrop(const Rect& screen, float blurRadius, const Color& tint, const Corners& radii) {
  Append(Kind::Backdrop, {}, backdrops.size(), 1);
  backdrops.push_back({screen, blurRadius, tint, radii});
}

// The returned reference holds only until the next Append, which may move the commands.
DisplayList::Command& DisplayList::Append(Kind kind, const Paint& paint, size_t first, size_t count) {
  constexpr float Everywhere = 1e6f;
  int material = -1;
  if (paint.material) {
    material = static_cast<int>(materials.size());
    materials.push_back(*paint.material);
  }
  commands.push_back(
      {.kind = kind,
       .blend = paint.blend,
       .snap = paint.snap,
       .repeat = paint.repeat,
       .opacity = paint.opacity,
       .transform = paint.transform,
       .texture = kind == Kind::Shape ? nullptr : paint.texture,
       .material = material,
       .mask = currentMask,
       .clip = clips.empty() ? Rect{-Everywhere, -Everywhere, 2 * Everywhere, 2 * Everywhere} : clips.back(),
       .first = static_cast<uint32_t>(first),
       .count = static_cast<uint32_t>(count)});
  return commands.back();
}
