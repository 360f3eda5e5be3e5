#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/ClearMemory.h"

class AlphaMap;
class Texture;
using TexturePtr = std::shared_ptr<Texture>;

// A picture in memory: premultiplied 0xAARRGGBB pixels, row by row from the top. Write to Pixels() on the
// thread that draws, then call Changed().
class Texture {
 public:
  // One size of the picture; the halved ones keep large pictures smooth and fast when drawn small.
  struct Level {
    int width = 0, height = 0;
    const uint32_t* pixels = nullptr;
  };

  Texture(int width, int height);  // transparent
  static TexturePtr Create(int width, int height) { return std::make_shared<Texture>(width, height); }
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  // In pixels, for caches.
  static size_t SizeOf(const Texture& texture) { return texture.pixels.size(); }
  int Width() const { return width; }
  int Height() const { return height; }
  uint32_t* Pixels() { return pixels.data(); }
  const uint32_t* Pixels() const { return pixels.data(); }
  uint32_t& At(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }

  void Changed();             // all that shows this texture is drawn again
  void Take(Texture& other);  // its picture, of whatever size; the other one gets this one's
  void Extended();            // only parts that nothing showed yet were written (an atlas took a new glyph)

  // Never the same for two textures, nor before and after a change.
  uint64_t Version() const { return version; }

  // Where it is clear and where it is opaque. Read when first asked, by the drawing thread.
  const std::shared_ptr<const AlphaMap>& Alphas();
  // The size to read from when `texels` of the full picture fall on one pixel of the screen. Makes the
  // smaller sizes when first asked, so the drawing thread asks before others read.
  Level LevelFor(float texels);
  // All that the first frame with it would need: for the thread that makes it.
  void Prepare();

 private:
  void MakeSmaller();

  int width, height;
  std::vector<uint32_t, ClearMemory<uint32_t>> pixels;
  std::vector<std::vector<uint32_t, ClearMemory<uint32_t>>> smaller;
  uint64_t version;
  bool smallerStale = false;
  std::shared_ptr<const AlphaMap> alphas;  // null: not read yet
};
