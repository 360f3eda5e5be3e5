#pragma once
#include <list>
#include <string>
#include <unordered_map>

#include "engine/draw/Texture.h"

// One texture for all that show the same picture. It lives as long as anyone holds it; the ones let go last
// stay a while, so that a list scrolled back has them at once.
class SharedTextures {
 public:
  TexturePtr Find(const std::string& key);
  void Add(const std::string& key, const TexturePtr& texture);
  void DropUnused();

  long Count(const std::string& key) const;  // holders beside this cache
  size_t PixelsInUse();                      // of all textures that are alive

  static constexpr size_t roomForPixels = 8'000'000;

 private:
  void KeepAWhile(const TexturePtr& texture);

  std::unordered_map<std::string, std::weak_ptr<Texture>> textures;
  std::list<TexturePtr> recent;  // the one asked for last in front
};
