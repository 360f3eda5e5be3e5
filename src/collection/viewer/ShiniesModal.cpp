#include "collection/viewer/ShiniesModal.h"

#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<ShiniesModal> registered;
}

void ShiniesModal::Bind(Binder& bind) {
  CardInfoModal::Bind(bind);
  bind("countText", countText);
}

void ShiniesModal::LoadContent() {
  const auto manager = CardSummaryManager::Instance();
  const int copies = manager ? manager->CardsOwnedForCardModel(cardModel->id) : 0;
  countText->SetText(copies == 1 ? Localised::Of("You have 1 copy of this card.")
                                 : Localised::Of("You have {0} copies of this card.", copies));
}
