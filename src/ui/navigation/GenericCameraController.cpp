#include "ui/navigation/GenericCameraController.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<GenericCameraController> registered;
}

void GenericCameraController::Bind(Binder& bind) {
  bind.Action("MainButtonPressed", &GenericCameraController::MainButtonPressed);
  bind.Action("SecondViewButtonPressed", &GenericCameraController::SecondViewButtonPressed);
  bind.Action("ThirdViewButtonPressed", &GenericCameraController::ThirdViewButtonPressed);
}

void GenericCameraController::Awake() {
  for (size_t i = 0; i < object().ChildCount(); ++i) object().Child(i).SetActive(i == 0);
}

void GenericCameraController::SlideTo(int view) {
  if (view == current || view >= static_cast<int>(object().ChildCount())) return;
  slide.Complete();  // one that is still on its way
  Object& from = object().Child(current);
  Object& to = object().Child(view);
  const float width = object().rect.Width() * (view > current ? 1 : -1);
  current = view;
  to.SetActive(true);
  const auto place = [from = Ref(from), to = Ref(to), width](float part) {
    if (from) from->rect.SetAnchoredPosition({-width * part, from->rect.AnchoredPosition().y});
    if (to) to->rect.SetAnchoredPosition({width * (1 - part), to->rect.AnchoredPosition().y});
  };
  place(0);
  slide = TweenValue(this, 0.0f, 1.0f, 0.25, place).OnComplete([from = Ref(from)] {
    if (!from) return;
    from->SetActive(false);
    from->rect.SetAnchoredPosition({0, from->rect.AnchoredPosition().y});
  });
}
