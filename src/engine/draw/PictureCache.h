#pragma once
#include <list>
#include <unordered_map>

#include "engine/draw/DisplayList.h"

// Pictures of display lists. Lists that look the same share one, drawn once and kept while somebody shows it;
// after that for as long as there is room.
class PictureCache {
 public:
  // `area` of the list, pixel for pixel, on transparent ground.
  TexturePtr Find(const DisplayList& list, const Rect& area);
  void Drop(size_t room);  // what nobody shows, beyond so many pixels

  static constexpr size_t roomForPixels = 12'000'000;

 private:
  struct Kept {
    uint64_t hash;
    TexturePtr picture;
  };
  std::list<Kept> kept;  // the one used last in front
  std::unordered_map<uint64_t, std::list<Kept>::iterator> places;
};
