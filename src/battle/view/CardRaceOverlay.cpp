#include "battle/view/CardRaceOverlay.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Theme.h"

namespace {
Registered<CardRaceOverlay> registered;
}

void CardRaceOverlay::Awake() {
  edgeGlow = Templates::Create<Panel>("Battle/EdgeGlow", object());
  edgeGlow->object().SetAsFirstSibling();
}

void CardRaceOverlay::ShowSide(bool isOpponentCard) {
  edgeGlow->shape.border = Fill::Plain(Theme::Get().ColorOf(isOpponentCard ? ThemeColour("danger") : "info"));
}
