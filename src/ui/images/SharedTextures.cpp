#include "ui/images/SharedTextures.h"

namespace {
size_t PixelsOf(const Texture& texture) {
  return static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height());
}
}  // namespace

TexturePtr SharedTextures::Find(const std::string& key) {
  const auto found = textures.find(key);
  TexturePtr texture = found == textures.end() ? nullptr : found->second.lock();
  if (texture) KeepAWhile(texture);
  return texture;
}

void SharedTextures::Add(const std::string& key, const TexturePtr& texture) {
  textures[key] = texture;
  KeepAWhile(texture);
  std::erase_if(textures, [](const auto& entry) { return entry.second.expired(); });
}

void SharedTextures::KeepAWhile(const TexturePtr& texture) {
  recent.remove(texture);
  recent.push_front(texture);
  size_t pixels = 0;
  for (auto one = recent.begin(); one != recent.end();) {
    pixels += PixelsOf(**one);
    one = pixels > roomForPixels ? recent.erase(one) : std::next(one);
  }
}

void SharedTextures::DropUnused() { recent.clear(); }

long SharedTextures::Count(const std::string& key) const {
  const auto found = textures.find(key);
  const TexturePtr texture = found == textures.end() ? nullptr : found->second.lock();
  if (!texture) return 0;
  const bool kept = std::find(recent.begin(), recent.end(), texture) != recent.end();
  return texture.use_count() - 1 - (kept ? 1 : 0);
}

size_t SharedTextures::PixelsInUse() {
  size_t pixels = 0;
  for (const auto& [key, texture] : textures) {
    if (const TexturePtr alive = texture.lock()) pixels += PixelsOf(*alive);
  }
  return pixels;
}
