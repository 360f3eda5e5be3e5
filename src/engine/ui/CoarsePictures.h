#pragma once
#include <algorithm>
#include <vector>

#include "engine/draw/DisplayList.h"

// Textures that show a coarse picture until a thread has made the sharp one.
class CoarsePictures {
 public:
  void Add(const TexturePtr& texture) { textures.push_back(texture.get()); }
  void Remove(const TexturePtr& texture) { std::erase(textures, texture.get()); }
  bool In(const DisplayList& list) const {
    return !textures.empty() && std::ranges::any_of(list.commands, [this](const auto& command) {
      return command.texture && std::ranges::find(textures, command.texture.get()) != textures.end();
    });
  }

 private:
  std::vector<const Texture*> textures;
};
