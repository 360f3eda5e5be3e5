#pragma once
#include <vector>

#include "engine/draw/AlphaMap.h"
#include "engine/draw/DisplayList.h"
#include "engine/draw/PixelRect.h"

// A backdrop's finished picture, and the part of the list's screen that it shows.
struct BackdropPicture {
  TexturePtr texture;
  Rect area;
};

class Hash;
void AddQuad(Hash& hash, const Quad& quad);

// A display list made ready for one frame buffer: where each command lies, how large its texture is needed,
// and a fingerprint of all that makes it look as it does. Threads only read it.
class FramePlan {
 public:
  static constexpr float unseen = 0.5f / 255;  // a lower opacity changes no pixel

  struct Command {
    DisplayList::Kind kind;  // a backdrop has become a quad
    const DisplayList::Command* source;
    Matrix toScreen, toLocal;
    float pixelsPerUnit;
    Texture::Level texture;                  // no pixels without a texture
    PixelRect clip;                          // by clips and masks
    PixelRect bounds;                        // draws nothing outside
    PixelRect solid;                         // hides all that lies under this
    std::shared_ptr<const AlphaMap> alphas;  // of the picture, where it fills a tile or more
    bool fades = false;                      // mixes with what lies under it even where it is opaque
    float opacity = 1;  // neighbours in drawing order that share it fade as one picture: none shines through
    std::span<const Quad> quads;
    const Shape* shape = nullptr;
    const Material* material = nullptr;
    int mask = -1;
    uint64_t hash;  // without the quads where there are several: each counts where it lies
  };
  struct Mask {
    const ::Mask* source;
    Matrix toLocal;
    float pixelsPerUnit;
    Texture::Level texture;
    Matrix toTexels;  // of the texture, if there is one
    int outer;
    PixelRect bounds;
    uint64_t hash;
  };
  struct Mesh {
    std::vector<Vec2> points;    // on the screen, for all vertices of the list
    std::vector<uint8_t> edges;  // a bit for each side of a triangle that no other triangle shares
  };

  // Takes the list's first `count` commands through `view`, for a picture of width x height. There must be a
  // picture for each backdrop among them. The list must outlive the plan.
  FramePlan(const DisplayList& list, size_t count, const Matrix& view, int width, int height,
            std::span<const BackdropPicture> backdrops);

  // What the command does to all of a part of the screen.
  enum class Cover { Nothing, Changes, Hides };
  Cover CoverOf(const Command& command, const PixelRect& part) const;

  const DisplayList& list;
  const PixelRect screen;
  std::vector<Command> commands;
  std::vector<Mask> masks;
  Mesh mesh;

 private:
  void AddMask(const DisplayList::MaskEntry& entry, const Matrix& view);
  void AddCommand(const DisplayList::Command& source, const Matrix& view);
  void PlaceQuads(Command& command, Texture* texture);
  void PlaceShape(Command& command);
  void PlaceMesh(Command& command, Texture* texture);
  void PlaceBackdrop(Command& command);
  uint64_t HashCommand(const Command& command) const;

  std::span<const BackdropPicture> backdrops;
  std::vector<Quad> backdropQuads;
  std::vector<::Mask> backdropMasks;
};
