#pragma once
#include "engine/core/Object.h"

// Stays upright while its parent turns.
class StayPutter : public Component {
 public:
  void Update() override;
};
