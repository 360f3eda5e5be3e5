#include "ui/navigation/TabBarController.h"

#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"

namespace {
Registered<TabBarController> registered;
Registered<TabBarControllerV2> registeredV2;
}  // namespace

void TabBarController::Report(int index) {
  world().Get<SceneChange>().Begin(SceneChange::mostForTabs);
  if (auto* delegate = FindDelegate<TabBarDelegate>()) delegate->TabBarButtonPressed(index);
}

void TabBarControllerV2::SelectTabByName(const std::string& name) {
  for (size_t i = 0; i < titles.size(); ++i) {
    if (ToLower(titles[i]) == ToLower(name)) return ButtonPressedForIndex(static_cast<int>(i));
  }
}
