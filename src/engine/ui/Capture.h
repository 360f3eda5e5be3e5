#pragma once
#include "engine/core/Object.h"
#include "engine/draw/Texture.h"

class Capture {
 public:
  // The object with all below it, as large as its rectangle, on transparent ground; also while it is hidden.
  // `scale` is the picture's pixels for one unit.
  static TexturePtr ToPicture(Object& object, float scale = 1);
};
