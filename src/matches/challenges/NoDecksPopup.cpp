#include "matches/challenges/NoDecksPopup.h"

#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/World.h"
#include "ui/popups/BasicPopupController.h"

void NoDecksPopup::Open() {
  BasicPopupController::Open(Localised::Of("No deck to play with"),
                             Localised::Of("A battle needs a full deck of your own cards."),
                             [](bool yes) {
                               if (!yes) return;
                               GameStaticData::gameConfig = nullptr;  // no match is waiting for a deck
                               World::Current().scenes.Load("DecksScene", SceneMode::Add);
                             })
      .Ask(Localised::Of("Build a deck"));
}
