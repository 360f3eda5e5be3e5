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
}

void ArExperience::Opened() {
  const CardModel shown = DatabaseManager::GetCardModel(AppStaticData::Get().cardInSpace);
  card->LoadCardModel(shown);
  if (shown) card->ShowCardRarityEffect(shown->rarityTier());
  closed.Add(this, [this] { HomeScreenSceneLoader::Leave(world().scenes.SceneOf(object())); });
}

void ArExperience::CardPressed() { card->flippableObject->Flip(); }
