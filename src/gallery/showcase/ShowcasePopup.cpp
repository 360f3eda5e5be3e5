#include "gallery/showcase/ShowcasePopup.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ShowcasePopup> registered;
}

void ShowcasePopup::Bind(Binder& bind) { bind("view", view); }

void ShowcasePopup::Show(const CardModel& card) {
  view->forceOwned = true;
  view->LoadCardModel(card);
}
