#include "engine/ui/Control.h"

#include "engine/core/World.h"
#include "engine/ui/Canvas.h"

void Control::Bind(Binder& bind) {
  bind.Value("interactable", interactable).Value("pressedScale", pressedScale);
  bind.Value("disabledOpacity", disabledOpacity).Value("costs", costs);
}

void Control::Awake() {
  if (!interactable) ShowInteractable();
}

void Control::SetInteractable(bool value) {
  if (interactable == value) return;
  interactable = value;
  if (!interactable) pressed = false;
  if (interactable && costs) object().CountAsNew();
  ShowInteractable();
}

void Control::ShowInteractable() {
  auto& group = object().GetOrAdd<CanvasGroup>();
  group.opacity = opacity.Apply(group.opacity, interactable ? 1 : disabledOpacity);
}

void Control::OnPointerDown(Pointer&) { pressed = interactable; }
void Control::OnPointerUp(Pointer&) { pressed = false; }

void Control::Update() {
  const float target = pressed ? pressedScale : 1;
  if (scale == target && speed == 0) return;
  constexpr float Stiffness = 1100, Damping = 32, Step = 1.0f / 240, Longest = 0.5f;
  const auto seconds = static_cast<float>(world().clock.delta);
  for (float time = 0; time < std::min(seconds, Longest); time += Step) {
    speed += ((target - scale) * Stiffness - speed * Damping) * Step;
    scale += speed * Step;
  }
  const bool still = std::abs(scale - target) < 0.001f && std::abs(speed) < 0.02f;
  if (still || seconds >= Longest) {
    scale = target;
    speed = 0;
  }
  ApplyScale();
}

void Control::ApplyScale() {
  const Vec3 now = object().rect.LocalScale();
  object().rect.SetScale({across.Apply(now.x, scale), up.Apply(now.y, scale), now.z});
}

void Control::LetGo() {
  pressed = false;
  speed = 0;
  if (scale == 1) return;
  scale = 1;
  ApplyScale();
}
