#include "app/Backend.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "services/Services.h"

namespace {

constexpr double atOnce = 0.25;  // what comes within so many seconds doesn't let it flash

// While it turns, something is on its way: a screen that is about to come waits for that, and without a
// connection the player is told.
struct Spinner : Component {
  void OnEnable() override {
    auto& group = object().GetOrAdd<CanvasGroup>();
    KillTweens(group);
    group.opacity = 0;
    TweenTo(group, Property::Opacity, 1, 0.2).Delay(atOnce);
  }
  void Update() override {
    world().Get<SceneChange>().StillWaiting();
    const bool turns = world().clock.time > object().ShownSince() + atOnce;
    const bool isOffline = turns && !Services::Current().network->Reachable();
    if (isOffline && !offline) offline.emplace();
    if (!isOffline) offline.reset();
  }
  void OnDisable() override { offline.reset(); }

 private:
  std::optional<WaitingForConnection> offline;
};
Registered<Spinner> registered;

}  // namespace
