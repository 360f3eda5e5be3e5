#include "ui/navigation/BackHandler.h"

#include "app/AppStaticData.h"
#include "engine/core/World.h"

// The handlers on show, those shown last at the end.
class BackKey {
 public:
  BackKey() {
    World::Current().backPressed.Add([this] {
      if (BackHandler* top = Top()) top->BackPressed();
    });
  }
  void Add(BackHandler& handler) {
    handlers.push_back(handler);
    Changed();
  }
  void Remove(const BackHandler& handler) {
    std::erase_if(handlers, [&](const Ref<BackHandler>& one) { return !one || one == &handler; });
    Changed();
  }

 private:
  std::vector<Ref<BackHandler>> handlers;

  BackHandler* Top() const {
    BackHandler* top = nullptr;
    for (BackHandler* one : handlers) {
      if (one && (!top || one->rank >= top->rank)) top = one;
    }
    return top;
  }
  void Changed() const {
    const BackHandler* top = Top();
    const bool popup = top && top->rank == BackHandler::Rank::Popup;
    AppStaticData::Get().activePopup = popup ? &top->object() : nullptr;
  }
};

void BackHandler::OnEnable() {
  world().Get<BackKey>().Add(*this);
  Appear();
  if (Started()) Opened();
}
void BackHandler::OnDisable() {
  StopHandlingBack();
  Hidden();
}
void BackHandler::StopHandlingBack() { world().Get<BackKey>().Remove(*this); }
