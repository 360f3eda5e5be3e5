#include "ui/navigation/BottomTabBarController.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<BottomTabBarController> registered;
}

void BottomTabBarController::Report(int index) {
  Object* owner = delegateObject ? delegateObject.Get() : &object();
  if (auto* delegate = owner->GetInParent<BottomTabBarDelegate>()) delegate->BottomTabBarButtonPressed(index);
}
