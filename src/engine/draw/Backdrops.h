#pragma once
#include "engine/draw/FramePlan.h"

// Makes the blurred pictures that a list's backdrops show, and keeps them while nothing beneath them changes.
class Backdrops {
 public:
  // `background` is what the list is drawn over. The pictures hold until the next call.
  std::span<const BackdropPicture> Prepare(const DisplayList& list, const Rect& screen,
                                           const Color& background);

 private:
  void Prepare(const DisplayList& list, size_t command, const Rect& screen, const Color& background);

  // What a backdrop covers, before it is blurred.
  struct Beneath {
    uint64_t hash = 0;
    TexturePtr picture;
    float blurRadius = 0;  // of the finished picture
    Color tint;
  };

  std::vector<BackdropPicture> pictures;
  std::vector<Beneath> beneath;
};
