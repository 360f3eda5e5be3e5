#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Screen.h"

namespace {

// Tells a new player where to begin, and leads there. It goes with a touch beside it.
class WelcomeQuestsBubble : public Component, public ClickHandler {
 public:
  void Awake() override { object().rect.SetScale(0); }
  void Start() override {
    world().Get<Screen>().pressed.Add(this, [this](const Pointer& pointer) {
      if (!pointer.pressed || !pointer.pressed->IsInside(object())) StartRoutine(Leave());
    });
    StartRoutine(Speak());
  }
  void OnPointerClick(Pointer&) override { Quests().Get<Button>()->Click(); }

 private:
  Object& Quests() const { return *object().Parent()->Find("questsButton"); }
  // Out of its tail; then the quests nod.
  Routine Speak() {
    co_await TweenTo(object(), Property::Scale, 1, 0.35).Ease(Easing::OutBack);
    Punch(Quests().Find("picture"), Property::Rotation, 14, 0.9, 5);
  }
  Routine Leave() {
    KillTweens(object());
    co_await TweenTo(object(), Property::Scale, 0, 0.15).Ease(Easing::InQuad);
    object().Destroy();
  }
};
Registered<WelcomeQuestsBubble> registered;

}  // namespace
