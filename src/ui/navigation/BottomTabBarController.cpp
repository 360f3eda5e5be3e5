#include "ui/navigation/BottomTabBarController.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<BottomTabBarController> registered;
}

void BottomTabBarController::Report(int index) {
  if (auto* delegate = FindDelegate<BottomTabBarDelegate>()) delegate->BottomTabBarButtonPressed(index);
}
