#include "collection/viewer/ArExperience.h"

#include "app/AppStaticData.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/HomeScreenSceneLoader.h"

namespace {
Registered<ArExperience> registered;
}

void ArExperience::Bind(Binder& bind) {
  bind("card", card);
  bind.Action("CardPressed", &ArExperience::CardPressed);
  bind.Action("Close", [this](Object&) { HomeScreenSceneLoader::Leave(world().scenes.SceneOf(object())); });
}

void ArExperience::Start() {
  const CardModel shown = DatabaseManager::GetCardModel(AppStaticData::Get().cardInSpace);
  card->LoadCardModel(shown);
  if (shown) card->ShowCardRarityEffect(shown->rarityTier());
}

void ArExperience::CardPressed() { card->flippableObject->Flip(); }
