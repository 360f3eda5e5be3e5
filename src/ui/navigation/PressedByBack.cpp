#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/BackHandler.h"

namespace {

// On a button that leads back from a screen without a navigation bar: the back key presses it.
class PressedByBack : public BackHandler {
 public:
  PressedByBack() : BackHandler(Rank::NavigationBar) {}
  void BackPressed() override { object().Get<Button>()->Click(); }
};
Registered<PressedByBack> registered;

}  // namespace
