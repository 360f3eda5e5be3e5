#include "matches/TauntNotificationController.h"

#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<TauntNotificationController> registered;
}

void TauntNotificationController::Bind(Binder& bind) {
  bind("tauntLabel", tauntLabel)("tauntImage", tauntImage);
}

void TauntNotificationController::Opened() {
  SetAvatar(tauntToShow.custId);
  SetText(tauntToShow.nickname, true);
  const bool picture = tauntToShow.type == "emote" || tauntToShow.type == "image";
  tauntImage->object().SetActive(picture);
  tauntLabel->object().SetActive(!picture);
  if (tauntToShow.tauntID.empty()) return;
  const auto taunt = DatabaseManager::GetNonConWithKey(tauntToShow.tauntID);
  if (!taunt) return;
  if (picture) {
    ImageManager::LoadImageForKey(taunt->filekey, tauntImage);
  } else {
    tauntLabel->SetText(taunt->tauntText);
  }
}
