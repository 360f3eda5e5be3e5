#include "collection/viewer/AbilityModal.h"

#include "app/Localised.h"
#include "cards/views/CardOverlay.h"
#include "collection/viewer/InfoModalStatus.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<AbilityModal> registered;
}

AbilityModal::AbilityModal() { id = InfoModalStatus::Ability; }

void AbilityModal::Bind(Binder& bind) {
  CardInfoModal::Bind(bind);
  bind("headerText", headerText)("contentText", contentText);
  headerText->object().Get<Localised>()->SetEnabled(false);  // it is the ability's own title
}

void AbilityModal::LoadContent() {
  headerText->SetText(cardModel->abilityTitle);
  TextStyle style = contentText->Style();
  style.alignment = cardModel->abilityFormatCentre ? TextAlignment::Center : TextAlignment::Left;
  contentText->SetStyle(style);
  contentText->SetText(CardOverlay::WithIcons(cardModel->abilityText));
}
