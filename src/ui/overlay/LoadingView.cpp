#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/BackHandler.h"

namespace {

// Covers the screen while the game waits for an answer; there is no way back from it.
class LoadingView : public BackHandler {
 public:
  LoadingView() : BackHandler(Rank::Popup) {}
  void BackPressed() override {}
};
Registered<LoadingView> registered;

}  // namespace
