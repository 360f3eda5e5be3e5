#include "battle/view/end/EventScoreView.h"

#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<EventScoreView> registered;
}

void EventScoreView::Bind(Binder& bind) {
  bind("eventScoreLabel", eventScoreLabel)("eventScoreGainedLabel", eventScoreGainedLabel);
}

void EventScoreView::SetUIForEventsScore(const BattleScore& battleScore, bool won) {
  score = battleScore;
  eventScoreLabel->CountTo(static_cast<int>(score.old), 0);
  const std::string change = fmt::format("{}{}", score.diff > 0 ? "+" : "", score.diff);
  eventScoreGainedLabel->SetText(
      won && score.diff == 0 ? Localised::Of("Beat a player to go on!")
                             : Localised::Of(won ? "Win [NUMBER] Points" : "Loss [NUMBER] Points", change));
  for (const auto& label : {&eventScoreLabel->object(), &eventScoreGainedLabel->object()})
    label->rect.SetScale(0);
}

Routine EventScoreView::Play() {
  constexpr double eachPoint = 0.1, longest = 2;
  co_await TweenTo(eventScoreLabel->object(), Property::Scale, 1, 0.3).Ease(Easing::OutBack);
  co_await TweenTo(eventScoreGainedLabel->object(), Property::Scale, 1, 0.3).Ease(Easing::OutBack);
  const auto points = static_cast<double>(std::abs(score.diff));
  eventScoreLabel->CountTo(static_cast<int>(score.newValue), std::min(points * eachPoint, longest));
}
