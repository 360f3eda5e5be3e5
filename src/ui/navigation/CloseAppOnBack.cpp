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
    BasicPopupController::Open(Localised::Of("Leave the game?"),
                               Localised::Of("Your cards will be waiting for you."),
                               [&world = world()](bool leave) {
                                 if (leave) world.Quit();
                               })
        .Ask(Localised::Of("Leave"));
  }
};
Registered<CloseAppOnBack> registered;

}  // namespace
