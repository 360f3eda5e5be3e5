#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/BackHandler.h"

namespace {

// Covers the screen while the game waits for an answer. There is a way back when the connection is lost or
// the answer takes long: who takes it does without what was asked for.
class LoadingView : public BackHandler {
 public:
  LoadingView() : BackHandler(Rank::Popup) {}
  void Bind(Binder& bind) override {
    bind("leaveButton", leaveButton);
    bind.Action("Leave", &LoadingView::BackPressed);
  }
  void Update() override { leaveButton->SetActive(CanLeave()); }
  void BackPressed() override {
    if (CanLeave()) Backend::Current().GiveUpWaiting(object().ShownSince());
  }

 private:
  Ref<Object> leaveButton;

  bool CanLeave() const {
    constexpr double patience = 8;
    return Backend::Current().WaitsForConnection() || world().clock.time > object().ShownSince() + patience;
  }
};
Registered<LoadingView> registered;

}  // namespace
