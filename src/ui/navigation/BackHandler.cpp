#include "ui/navigation/BackHandler.h"

#include "app/AppStaticData.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/SceneChange.h"
#include "ui/navigation/SceneUtilities.h"

// The handlers on show, those shown last at the end.
class BackKey {
 public:
  BackKey() {
    World::Current().backPressed.Add([this] {
      BackHandler* top = Top();
      if (!top || !IsMeant(top->object())) return;
      pressedAt = World::Current().clock.time;
      top->BackPressed();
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
  double pressedAt = -1e9;  // game time

  // What leads back within a popup comes before the popup.
  static BackHandler::Rank RankOf(const BackHandler& handler) {
    const Object* parent = handler.object().Parent();
    const auto* around = parent ? parent->GetInParent<BackHandler>() : nullptr;
    return around ? std::max(handler.rank, RankOf(*around)) : handler.rank;
  }
  // A screen that another one lies over isn't left before that one.
  static bool IsOnTop(const Object& object) {
    return object.world().scenes.SceneOf(object).empty() || SceneUtilities::IsOnTop(object);
  }
  BackHandler* Top() const {
    BackHandler* top = nullptr;
    for (BackHandler* one : handlers) {
      if (one && IsOnTop(one->object()) && (!top || RankOf(*one) >= RankOf(*top))) top = one;
    }
    return top;
  }
  // Not when it has come in this very moment, as a friend's challenge does, or was uncovered by the last
  // press.
  bool IsMeant(const Object& object) const {
    return CanvasGroup::InputAllowed(object) &&
           object.world().Get<SceneChange>().Noticed(std::max(object.ShownSince(), pressedAt));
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
