#include "ui/navigation/SceneViewsController.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/popups/HelpPopupController.h"

namespace {
Registered<SceneViewsController> registered;
}

void SceneViewsController::Bind(Binder& bind) {
  bind.Optional("viewOne", viewOne).Optional("viewTwo", viewTwo).Optional("viewThree", viewThree);
  bind.Optional("navBar", navBar);
}

void SceneViewsController::ShowView(int index) {
  if (index < 0 || index > 2) return;
  Object* views[] = {viewOne, viewTwo, viewThree};
  for (int i = 0; i < 3; ++i) {
    if (views[i]) views[i]->SetActive(i == index);
  }
  constexpr int sections[] = {HelpPopupController::Collection, HelpPopupController::Decks,
                              HelpPopupController::Crafting};
  if (navBar) navBar->SetHelp(sections[index]);
}
