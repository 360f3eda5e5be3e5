#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"

namespace {

// While it turns, something is on its way: a screen that is about to come waits for that.
struct Spinner : Component {
  void Update() override { world().Get<SceneChange>().StillWaiting(); }
};
Registered<Spinner> registered;

}  // namespace
