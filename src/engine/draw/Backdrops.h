#pragma once
#include "engine/draw/FramePlan.h"

// Makes the blurred pictures that a list's backdrops show, and keeps them while nothing beneath them changes.
class Backdrops {
 public:
  // `background` is what the list is drawn over. The pictures hold until the next call. One that is no older
  // than `patience` calls is kept though something moves beneath it.
  std::span<const BackdropPicture> Prepare(const DisplayList& list, const Rect& screen,
                                           const Color& background, int patience = 0);

 private:
  void Prepare(const DisplayList& list, size_t command, const Rect& screen, const Color& background,
               int patience);

  // What a backdrop covers, before it is blurred.
  struct Beneath {
    uint64_t hash = 0;
    int age = 0;  // calls since it was painted
    TexturePtr picture;
    float blurRadius = 0;  // of the finished picture
    Color tint;
  };

  std::vector<BackdropPicture> pictures;
  std::vector<Beneath> beneath;
};
