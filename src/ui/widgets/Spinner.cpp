#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"

namespace {

// While it turns, something is on its way: a screen that is about to come waits for that.
// What comes at once doesn't let it flash.
struct Spinner : Component {
  void OnEnable() override {
    auto& group = object().GetOrAdd<CanvasGroup>();
    KillTweens(group);
    group.opacity = 0;
    TweenTo(group, Property::Opacity, 1, 0.2).Delay(0.25);
  }
  void Update() override { world().Get<SceneChange>().StillWaiting(); }
};
Registered<Spinner> registered;

}  // namespace
