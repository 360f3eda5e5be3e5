/*
 * Update turns zoomAmount into a scale for the container and a shift for the layers, both computed
 * afresh from fixed starting values, so nothing builds up from frame to frame. Bind gathers the
 * layers, and Setup must note their places before the first ApplyZoom.
 */
#include "battle/view/effects/UICameraZoom.h"

#include "engine/core/Binder.h"
#include "engine/ui/AnimatedProperty.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<UICameraZoom> registered;
// The comma expression registers the property during static initialisation; the bool is only there
// to be initialised.
const bool animated = (AnimatedProperty::Add<UICameraZoom>("zoomAmount", &UICameraZoom::zoomAmount), true);
}  // namespace

void UICameraZoom::Bind(Binder& bind) {
  bind.Value("zoomFactor", zoomFactor).Value("offset", offset);
  bind.Optional("gameContainer", gameContainer);
  movementContainers.clear();
  object().Visit([this](Object& part) {
    if (part.name == "movementContainer") movementContainers.emplace_back(part);
  });
}

void UICameraZoom::Setup() {
  zoomAmount = 0;
  startPositions.clear();
  // Takes the places as they are now: a Setup while the layers are shifted would make those the
  // new start.
  for (const auto& container : movementContainers)
    startPositions.push_back(container->rect.AnchoredPosition());
}

void UICameraZoom::ApplyZoom(float amount) {
  const float zoom = std::clamp(amount, 0.0f, 1.0f);
  // With a factor of 1.1 and an offset of 0 -30, an amount of 0.5 gives a scale of 1.05 and a
  // shift of 0 -15.
  if (gameContainer) gameContainer->rect.SetScale(std::lerp(1.0f, zoomFactor, zoom));
  OffsetObjectsFromStartPositionsInDirectionByAmount(movementContainers, startPositions, offset, zoom);
}

void UICameraZoom::OffsetObjectsFromStartPositionsInDirectionByAmount(
    const std::vector<Ref<Object>>& objects, const std::vector<Vec2>& initialPositions, Vec2 direction,
    float amount) {
  for (size_t i = 0; i < objects.size(); i++)
    if (objects[i]) objects[i]->rect.SetAnchoredPosition(initialPositions[i] + direction * amount);
}
