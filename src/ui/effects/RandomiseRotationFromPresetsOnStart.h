#pragma once
#include <vector>

#include "engine/core/Object.h"

// Lays its object down at one of a few angles, so that a row of the same things looks alive.
class RandomiseRotationFromPresetsOnStart : public Component {
 public:
  std::vector<float> presets{-6, -3, 0, 3, 6};  // degrees

  void Initialise();
  const Rotation& GetStoredRotation() const { return stored; }
  void SetRotation(float x, float y, float z, float w) { object().rect.SetRotation({x, y, z, w}); }

  void Bind(Binder& bind) override;
  void Start() override { Initialise(); }

 private:
  std::optional<Rotation> original;
  Rotation stored;
};
