#include "ui/navigation/BottomTabBarController.h"

#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"

namespace {
Registered<BottomTabBarController> registered;
}

void BottomTabBarController::Bind(Binder& bind) {
  TabRow::Bind(bind);
  bind.Value("scrolls", scrolls);
}

void BottomTabBarController::Report(int index) {
  if (!scrolls) world().Get<SceneChange>().Begin(SceneChange::mostForTabs);
  if (auto* delegate = FindDelegate<BottomTabBarDelegate>()) delegate->BottomTabBarButtonPressed(index);
}
