#include "battle/view/effects/LifeOnLandArenaZoom.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<LifeOnLandArenaZoom> registered;
constexpr const char* partNames[] = {"layer1", "layer2", "layer3"};
constexpr const char* offsetNames[] = {"positionOffsetLayer1", "positionOffsetLayer2",
                                       "positionOffsetLayer3"};
}  // namespace

void LifeOnLandArenaZoom::Bind(Binder& bind) {
  UICameraZoom::Bind(bind);
  for (size_t i = 0; i < layers.size(); i++) {
    bind(partNames[i], layers[i].transforms);
    bind.Value(offsetNames[i], layers[i].positionOffset);
  }
  bind("turns", parallaxRotationTransforms)("rotationReference", rotationReference);
}

void LifeOnLandArenaZoom::Setup() {
  UICameraZoom::Setup();
  baseRotations.clear();
  for (const auto& part : parallaxRotationTransforms) baseRotations.push_back(part->rect.LocalRotation());
  for (Layer& layer : layers) {
    layer.startPositions.clear();
    for (const auto& part : layer.transforms) layer.startPositions.push_back(part->rect.AnchoredPosition());
  }
}

void LifeOnLandArenaZoom::ApplyZoom(float amount) {
  UICameraZoom::ApplyZoom(amount);
  const float zoom = std::clamp(amount, 0.0f, 1.0f);
  ApplyRotation(zoom);
  for (const Layer& layer : layers)
    OffsetObjectsFromStartPositionsInDirectionByAmount(layer.transforms, layer.startPositions,
                                                       layer.positionOffset, zoom);
}

void LifeOnLandArenaZoom::ApplyRotation(float amount) {
  for (size_t i = 0; i < parallaxRotationTransforms.size(); i++)
    parallaxRotationTransforms[i]->rect.SetRotation(
        Rotation::Blend(baseRotations[i], rotationReference->rect.LocalRotation(), amount));
}
