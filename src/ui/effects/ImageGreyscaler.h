#pragma once
#include "engine/core/Component.h"

// Takes the colour out of all pictures and texts below it, and gives it back.
class ImageGreyscaler : public Component {
 public:
  void Set(bool on);
};
