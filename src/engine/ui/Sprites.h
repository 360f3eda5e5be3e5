#pragma once
#include <future>
#include <string>
#include <unordered_map>

#include "engine/data/RecentlyUsed.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/Texture.h"

// A picture of assets/sprites.
struct Sprite {
  std::string name, file;
  Vec2 size;              // its own, in pixels
  bool isVector = false;  // drawn anew for each size that is asked for
  bool missing = false;
};

// Finds and keeps pictures: world.Get<Sprites>(). Those that nobody shows go when they take too much room, or
// when the device runs out of memory.
class Sprites {
 public:
  Sprites();

  // Never null: a picture that is missing or broken is reported once and marked.
  const Sprite* Find(const std::string& name);
  // At least as large as `pixels` where the file gives that.
  TexturePtr Load(const Sprite& sprite, Vec2 pixels);

  // A vector picture as large as the screen takes a tenth of a second to draw, a card's 20 milliseconds. In a
  // window no frame waits for that: a coarse one is shown until a thread has made the sharp one, in the same
  // texture.
  bool sharpensLater = false;

  static constexpr size_t roomForPixels = 16'000'000;

 private:
  struct Sharpening {
    TexturePtr shown;
    std::future<TexturePtr> sharp;
  };
  TexturePtr Draw(const Sprite& sprite, int width);
  TexturePtr Coarse(const Sprite& sprite, int width) const;
  void TakeSharpened();

  std::unordered_map<std::string, Sprite> sprites;
  RecentlyUsed<std::string, Texture> textures{roomForPixels, &Texture::SizeOf};  // by file and width
  std::vector<Sharpening> sharpenings;
};
