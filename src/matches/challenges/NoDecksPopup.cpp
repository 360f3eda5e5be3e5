#include "matches/challenges/NoDecksPopup.h"

#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/World.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

void NoDecksPopup::Open() {
  BasicPopupController::Ask(Localised::Of("No deck to play with"),
                            Localised::Of("A battle needs a full deck of your own cards."), "Build a deck")
      .Then(CanvasOverlay::Instance(), [](bool yes) {
        if (!yes) return;
        GameStaticData::gameConfig = nullptr;  // no match is waiting for a deck
        Scenes& scenes = World::Current().scenes;
        if (scenes.Active() != "DecksScene") scenes.Load("DecksScene", SceneMode::Add);
      });
}
