#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"

namespace {

// A whole screen that lies over the scene: it comes and goes as scenes do.
struct Page : Component {
  void OnEnable() override { world().Get<SceneChange>().Begin(); }
  void OnDisable() override { world().Get<SceneChange>().Begin(); }
};
Registered<Page> registered;

}  // namespace
