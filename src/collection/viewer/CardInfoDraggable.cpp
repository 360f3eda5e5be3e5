#include "collection/viewer/CardInfoDraggable.h"

#include "collection/viewer/InfoModalStatus.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace {
Registered<CardInfoDraggable> registered;
}

void CardInfoDraggable::Bind(Binder& bind) {
  bind("headerText", headerText)("subheaderText", subheaderText)("toggle", toggle);
  bind.Action("Toggled", &CardInfoDraggable::Toggled);
}

void CardInfoDraggable::Initialise(int panel, bool shown) {
  numericId = panel;
  const auto description = InfoModalStatus::GetDescription(panel);
  id = description.name;
  headerText->SetText(description.name);
  subheaderText->SetText(description.description);
  toggle->SetOnQuietly(shown);
}

void CardInfoDraggable::Toggled() { OnTapped(numericId, toggle->IsOn()); }
