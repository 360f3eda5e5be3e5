#include "gallery/showcase/ShowcaseCard.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "gallery/showcase/ShowcasePopup.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ShowcaseCard> registered;
}

void ShowcaseCard::Bind(Binder& bind) {
  bind("view", view);
  bind.Action("CardPressed", &ShowcaseCard::CardPressed);
}

void ShowcaseCard::Show(const CardModel& card) {
  view->forceOwned = true;
  view->LoadCardModel(card);
}

void ShowcaseCard::CardPressed() {
  CanvasOverlay::Instance()->Open<ShowcasePopup>("Showcase/ShowcasePopup").Show(view->cardModel);
}
