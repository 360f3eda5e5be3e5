#include "battle/view/HandResizer.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<HandResizer> registered;
}

void HandResizer::Bind(Binder& bind) {
  bind("hand", hand)("resetHandSizeButton", resetHandSizeButton);
  bind.Action("ResetHandSizeButtonPressed", &HandResizer::ResetHandSizeButtonPressed);
}

float HandResizer::Freed() const { return (1 - hand->rect.LocalScale().y) * hand->rect.Height(); }

void HandResizer::SetLarge(bool large) {
  if (large == handIsLarge) return;
  handIsLarge = large;
  resetHandSizeButton->SetActive(large);
  resizing.Kill();
  resizing = TweenValue(this, size, large ? 1.0f : 0.0f, 0.3, [this](float step) {
    size = step;
    hand->rect.SetScale(Mix(smallScale, 1, size));
    resized();
  });
}
