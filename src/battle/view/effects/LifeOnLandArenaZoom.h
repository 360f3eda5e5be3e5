#pragma once
#include "battle/view/effects/UICameraZoom.h"

// The zoom of the land arena: three layers (parts "layer1" to "layer3") slide by different ways, and parts
// named "turns" turn towards the part "rotationReference".
class LifeOnLandArenaZoom : public UICameraZoom {
 public:
  void Setup() override;
  void ApplyZoom(float amount) override;
  void Bind(Binder& bind) override;

 private:
  struct Layer {
    std::vector<Ref<Object>> transforms;
    std::vector<Vec2> startPositions;
    Vec2 positionOffset;
  };
  std::array<Layer, 3> layers;
  std::vector<Ref<Object>> parallaxRotationTransforms;
  std::vector<Rotation> baseRotations;
  Ref<Object> rotationReference;

  void ApplyRotation(float amount);
};
