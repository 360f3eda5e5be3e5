#include "ui/navigation/BackHandler.h"

#include "app/AppStaticData.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"

// The handlers on show, those shown last at the end.
class BackKey {
 public:
  BackKey() {
    World::Current().backPressed.Add([this] {
      BackHandler* top = Top();
      if (top && CanvasGroup::InputAllowed(top->object())) top->BackPressed();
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

  // What leads back within a popup comes before the popup.
  static BackHandler::Rank RankOf(const BackHandler& handler) {
    const Object* parent = handler.object().Parent();
    const auto* around = parent ? parent->GetInParent<BackHandler>() : nullptr;
    return around ? std::max(handler.rank, RankOf(*around)) : handler.rank;
  }
  BackHandler* Top() const {
    BackHandler* top = nullptr;
    for (BackHandler* one : handlers) {
      if (one && (!top || RankOf(*one) >= RankOf(*top))) top = one;
    }
    return top;
  }
  void Changed() const {
    Object* popup = nullptr;
    for (const BackHandler* one : handlers)
      if (one && one->rank == BackHandler::Rank::Popup) popup = &one->object();
    AppStaticData::Get().activePopup = popup;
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
