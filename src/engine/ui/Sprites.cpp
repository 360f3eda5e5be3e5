#include "engine/ui/Sprites.h"

#include "engine/data/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/ui/Assets.h"

const Sprite* Sprites::Find(const std::string& name) {
  const auto [slot, added] = sprites.try_emplace(name);
  Sprite& sprite = slot->second;
  if (!added) return &sprite;
  sprite = {.name = name, .size = {100, 100}};
  try {
    const auto* file = Assets::Find("sprites", name);
    if (!file) throw std::runtime_error(fmt::format("there is no picture '{}'", name));
    sprite.file = file->string();
    sprite.isVector = file->extension() == ".svg";
    const TexturePtr texture = LoadPicture(sprite.file);
    sprite.size = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    if (!sprite.isVector) Keep(sprite.file, texture);
  } catch (const std::exception& error) {
    LogError("{}", error.what());
    sprite.missing = true;
  }
  return &sprite;
}

TexturePtr Sprites::Load(const Sprite& sprite, Vec2 pixels) {
  if (sprite.missing) return nullptr;
  const float scale = std::max(pixels.x / sprite.size.x, pixels.y / sprite.size.y);
  const int width =
      sprite.isVector ? std::clamp(static_cast<int>(std::ceil(sprite.size.x * scale)), 1, 4096) : 0;
  const std::string key = sprite.isVector ? fmt::format("{}@{}", sprite.file, width) : sprite.file;
  if (const auto found = places.find(key); found != places.end()) {
    kept.splice(kept.begin(), kept, found->second);
    return found->second->texture;
  }
  try {
    TexturePtr texture = LoadPicture(sprite.file, width);
    Keep(key, texture);
    return texture;
  } catch (const std::exception& error) {
    LogError("{}", error.what());
    sprites[sprite.name].missing = true;
    return nullptr;
  }
}

void Sprites::Keep(const std::string& key, const TexturePtr& texture) {
  const auto pixels = [](const Texture& one) { return static_cast<size_t>(one.Width()) * one.Height(); };
  kept.push_front({key, texture});
  places[key] = kept.begin();
  pixelsKept += pixels(*texture);
  for (auto oldest = std::prev(kept.end()); pixelsKept > roomForPixels && oldest != kept.begin();) {
    const auto one = oldest--;
    if (one->texture.use_count() > 1) continue;
    pixelsKept -= pixels(*one->texture);
    places.erase(one->key);
    kept.erase(one);
  }
}
