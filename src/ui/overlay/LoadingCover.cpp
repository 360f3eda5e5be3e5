#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/navigation/BackHandler.h"

namespace {

// Covers the screen while the game waits for an answer. There is a way back when the connection is lost,
// which the player is told, and when the answer takes long: who takes it does without what was asked for.
class LoadingCover : public BackHandler {
 public:
  LoadingCover() : BackHandler(Rank::Popup) {}
  void Bind(Binder& bind) override {
    bind("leaveButton", leaveButton);
    bind.Action("Leave", &LoadingCover::BackPressed);
  }
  void Opened() override { leaveButton->SetActive(false); }
  void Update() override {
    constexpr double patience = 8;
    const bool isOffline = !Services::Current().network->Reachable();
    leaveButton->SetActive(isOffline || world().clock.time > object().ShownSince() + patience);
  }
  void BackPressed() override {
    if (leaveButton->ActiveSelf()) Backend::Current().GiveUpWaiting(object().ShownSince());
  }

 private:
  Ref<Object> leaveButton;
};
Registered<LoadingCover> registered;

}  // namespace
