#include "ui/widgets/BlurController.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Backdrop.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<BlurController> registered;
constexpr float fullBlur = 24, fullOpacity = 0.65f;
}  // namespace

void BlurController::Bind(Binder& bind) { bind("layer", layer); }

void BlurController::Blur() {
  if (!object().ActiveSelf()) {
    layer->blur = layer->color.a = 0;
    object().SetActive(true);
  }
  FadeTo(1, 0.25);
}

void BlurController::UnBlur() { FadeTo(0, 0.25); }

void BlurController::UnBlurImmediate() {
  KillTweens(layer);
  object().SetActive(false);
}

void BlurController::FadeTo(float weight, double seconds) {
  KillTweens(layer);
  TweenTo(layer, &Backdrop::blur, fullBlur * weight, seconds);
  TweenTo(layer, Property::Opacity, fullOpacity * weight, seconds).OnComplete([this, weight] {
    if (weight == 0) object().SetActive(false);
  });
}
