#include "gallery/showcase/ShowcasePopup.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ShowcasePopup> registered;
}

void ShowcasePopup::Bind(Binder& bind) {
  Popup::Bind(bind);
  bind("large", large);
}
