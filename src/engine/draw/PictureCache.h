#pragma once
#include "engine/data/RecentlyUsed.h"
#include "engine/draw/DisplayList.h"

// Pictures of display lists. Lists that look the same share one, drawn once and kept while somebody shows it;
// after that for as long as there is room.
class PictureCache {
 public:
  // `area` of the list, pixel for pixel, on transparent ground.
  TexturePtr Find(const DisplayList& list, const Rect& area) {
    return Find(list, area, [] { return true; });
  }
  // One that has to be drawn is null unless `mayDraw` agrees.
  TexturePtr Find(const DisplayList& list, const Rect& area, const std::function<bool()>& mayDraw);
  void Drop() { pictures.Drop(); }  // what nobody shows

 private:
  static constexpr size_t roomForPixels = 12'000'000;

  RecentlyUsed<uint64_t, Texture> pictures{roomForPixels, &Texture::SizeOf};
};
