#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/navigation/BackHandler.h"

namespace {

// Covers the screen while the game waits for an answer. There is a way back only when the connection is lost:
// who takes it does without what was asked for.
class LoadingView : public BackHandler {
 public:
  LoadingView() : BackHandler(Rank::Popup) {}
  void Bind(Binder& bind) override {
    bind("leaveButton", leaveButton);
    bind.Action("Leave", &LoadingView::BackPressed);
  }
  void Update() override { leaveButton->SetActive(Backend::Current().WaitsForConnection()); }
  void BackPressed() override {
    if (Backend::Current().WaitsForConnection()) Backend::Current().GiveUpWaiting(object().ShownSince());
  }

 private:
  Ref<Object> leaveButton;
};
Registered<LoadingView> registered;

}  // namespace
