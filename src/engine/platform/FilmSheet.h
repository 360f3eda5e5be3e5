#pragma once
#include <vector>

#include "engine/draw/FrameBuffer.h"
#include "engine/draw/Texture.h"

// Small pictures of one moment after another, ten in a row, to be looked at one by one.
class FilmSheet {
 public:
  void Add(const FrameBuffer& frame);
  TexturePtr Picture() const;

 private:
  std::vector<TexturePtr> pictures;
};
