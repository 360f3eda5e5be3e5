#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "onboarding/GameIntroController.h"
#include "ui/navigation/HomeScreenSceneLoader.h"

namespace {

// What only a new player sees, who can't go home yet; with `ended="true"` what the others see instead.
class OnTheRoad : public Component {
 public:
  void Bind(Binder& bind) override {
    bind.Value("ended", ended);
    bind.Action("GoHome", [](Object&) { HomeScreenSceneLoader::LoadHomeScreen(); });
  }
  void Awake() override { object().SetActive(GameIntroController::IsDue() != ended); }

 private:
  bool ended = false;
};
Registered<OnTheRoad> registered;

}  // namespace
