#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/navigation/BackHandler.h"

namespace {

// Covers the screen while the game waits for an answer. There is a way back when the connection is lost,
// which the player is told, and when the answer takes long: who takes it does without what was asked for.
class LoadingView : public BackHandler {
 public:
  LoadingView() : BackHandler(Rank::Popup) {}
  void Bind(Binder& bind) override {
    bind("leaveButton", leaveButton);
    bind.Action("Leave", &LoadingView::BackPressed);
  }
  void Opened() override { leaveButton->SetActive(false); }
  void Update() override {
    constexpr double patience = 8;
    const bool isOnline = Services::Current().network->Reachable();
    if (isOnline) offline.reset();
    if (!isOnline && !offline) offline.emplace();
    leaveButton->SetActive(offline || world().clock.time > object().ShownSince() + patience);
  }
  void BackPressed() override {
    if (leaveButton->ActiveSelf()) Backend::Current().GiveUpWaiting(object().ShownSince());
  }
  void Hidden() override { offline.reset(); }

 private:
  Ref<Object> leaveButton;
  std::optional<WaitingForConnection> offline;
};
Registered<LoadingView> registered;

}  // namespace
