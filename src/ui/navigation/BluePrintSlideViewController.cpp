#include "ui/navigation/BluePrintSlideViewController.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Panel.h"

namespace {
Registered<BluePrintSlideViewController> registered;
constexpr double slideTime = 0.2;
}  // namespace

void BluePrintSlideViewController::Bind(Binder& bind) {
  bind("background", background)("panel", panel);
  returns = !object().ActiveSelf();
  bind.Action("SlideView", &BluePrintSlideViewController::SlideView);
}

void BluePrintSlideViewController::SlideView() {
  if (IsTweening(*panel)) return;
  open = !open;
  object().SetActive(true);
  object().GetOrAdd<CanvasGroup>().takesInput = open;  // the next tap doesn't mean what slides past
  background->SetInteractable(false);
  auto* dimmer = background->object().Get<Panel>();
  KillTweens(dimmer);
  if (open) {
    panel->rect.SetAnchoredPosition({panel->rect.Width(), 0});
    dimmer->color.a = 0;
  }
  TweenTo(dimmer, Property::Opacity, open ? 0.4f : 0, slideTime);
  TweenTo(*panel, Property::AnchoredX, open ? 0 : panel->rect.Width(), slideTime)
      .Ease(Easing::Linear)
      .OnComplete([this, in = open] { SlidTo(in); });
}

void BluePrintSlideViewController::SlidTo(bool in) {
  background->SetInteractable(true);
  if (in) return;
  object().SetActive(false);
  if (!returns) object().Destroy();
}

void BluePrintSlideViewController::CloseAtOnce() {
  KillTweens(*panel);
  open = false;
  SlidTo(false);
}

void BluePrintSlideViewController::DestroySlideView() {
  object().SetActive(false);
  object().Destroy();
}

void BluePrintSlideViewController::BackPressed() {
  if (open) SlideView();
}
