#include "battle/view/UIController.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"

namespace {

// The last seconds of the player's turn: on the table, and beside a card that covers it.
struct TurnTimer : Component {
  Ref<Image> ring;
  Ref<Text> secondsLabel;
  bool shown = false;

  void Bind(Binder& bind) override { bind("ring", ring)("secondsLabel", secondsLabel); }
  void OnEnable() override {
    shown = false;
    object().GetOrAdd<CanvasGroup>().opacity = 0;
  }
  void Update() override {
    constexpr double warning = 10;
    const auto* battle = object().GetInParent<UIController>();
    const GameMaster* match = battle ? battle->gameMaster.get() : nullptr;
    const bool isLate =
        match && match->DragEnabled() && match->turnDuration > 0 && match->turnTimer <= warning;
    if (isLate != std::exchange(shown, isLate)) {
      auto& group = object().GetOrAdd<CanvasGroup>();
      KillTweens(group);
      TweenTo(group, Property::Opacity, isLate ? 1.0f : 0.0f, 0.5);
    }
    if (!isLate) return;
    secondsLabel->SetText(std::to_string(std::lround(match->turnTimer)));
    ring->fillAmount = static_cast<float>(match->turnTimer / warning);
  }
};
Registered<TurnTimer> registered;

}  // namespace
