#include "app/Localised.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/popups/BasicPopupController.h"

namespace {

// On the root of a screen from which the back key leads out of the game: it asks first.
class CloseAppOnBack : public BackHandler {
 public:
  CloseAppOnBack() : BackHandler(Rank::Screen) {}
  void BackPressed() override {
    BasicPopupController::Ask(Localised::Of("Leave the game?"),
                              Localised::Of("Your cards will be waiting for you."), "Leave")
        .Then(this, [this](bool leave) {
          if (leave) world().QuitAfterFrame();
        });
  }
};
Registered<CloseAppOnBack> registered;

}  // namespace
