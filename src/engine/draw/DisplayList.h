#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/draw/Color.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/Material.h"
#include "engine/draw/Shape.h"
#include "engine/draw/Texture.h"

enum class Blend : uint8_t { Normal, Additive };

// What all commands share. Lengths are in the command's own units, which `transform` maps to screen pixels
// (y runs down).
struct Paint {
  Matrix transform;
  TexturePtr texture;  // plain colour without one
  float opacity = 1;
  Blend blend = Blend::Normal;
  const Material* material = nullptr;  // copied
  bool snap = false;    // to whole pixels while drawn upright at the texture's own size: keeps text crisp
  bool repeat = false;  // the texture beyond uv 0 to 1; its rim goes on without
};

struct Quad {
  enum Edge : uint8_t { Left = 1, Top = 2, Right = 4, Bottom = 8, All = 15 };

  Rect rect;
  Rect uv{0, 0, 1, 1};
  std::array<Color, 4> colors{};  // top left, top right, bottom left, bottom right
  uint8_t softEdges = All;        // leave out the edges where another quad of the same picture joins

  void SetColor(const Color& color) { colors.fill(color); }
};

struct Vertex {
  Vec2 position;
  Vec2 uv;
  Color color;
};

// Lets only a part of what follows through: by a texture's alpha, or by a rounded rectangle without one.
struct Mask {
  Matrix transform;
  Rect rect;
  TexturePtr texture;
  Rect uv{0, 0, 1, 1};
  Corners radii{};
  bool inverted = false;
};

// One frame's drawing, recorded back to front and drawn by a Rasterizer.
class DisplayList {
 public:
  void Clear();

  void PushClip(const Rect& screen);  // within the clips already pushed
  void PopClip();
  void PushMask(const Mask& mask);  // within the masks already pushed
  void PopMask();

  void AddQuads(const Paint& paint, std::span<const Quad> quads);
  void AddQuad(const Paint& paint, const Quad& quad) { AddQuads(paint, {&quad, 1}); }
  void AddShape(const Paint& paint, const Shape& shape);  // without the paint's texture
  // Three indices a triangle. Edges that two triangles share join without a seam, the others are smoothed.
  void AddMesh(const Paint& paint, std::span<const Vertex> vertices, std::span<const uint32_t> indices);
  // Blurs all drawn so far within `screen` and lays `tint` over it by its alpha.
  void AddBackdrop(const Rect& screen, float blurRadius, const Color& tint, const Corners& radii = {});

  // What the rasteriser reads.
  enum class Kind : uint8_t { Quads, Shape, Mesh, Backdrop };
  struct Command {
    Kind kind;
    Blend blend;
    bool snap, repeat;
    float opacity;
    Matrix transform;
    TexturePtr texture;
    int material;  // index, -1 without
    int mask;      // index, -1 without
    Rect clip;
    uint32_t first, count;            // quads or vertices, or the one shape or backdrop
    uint32_t firstIndex, indexCount;  // of a mesh
  };
  struct MaskEntry {
    Mask mask;
    int outer;  // index of the mask round this one, -1 without
  };
  struct Backdrop {
    Rect area;
    float blurRadius;
    Color tint;
    Corners radii;
  };
  std::vector<Command> commands;
  std::vector<Quad> quads;
  std::vector<Shape> shapes;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Backdrop> backdrops;
  std::vector<Material> materials;
  std::vector<MaskEntry> masks;

 private:
  Command& Append(Kind kind, const Paint& paint, size_t first, size_t count);

  std::vector<Rect> clips;
  int currentMask = -1;
};
