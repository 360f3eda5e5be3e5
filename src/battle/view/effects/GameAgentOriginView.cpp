#include "battle/view/effects/GameAgentOriginView.h"

#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Theme.h"

namespace {
Registered<TargetingBeam> beams;
Registered<GameAgentOriginView> origins;
}  // namespace

void TargetingBeam::Bind(Binder& bind) { bind("glow", glow)("core", core)("tip", tip); }

void TargetingBeam::SetStartAndEnd(Object& from, Object& to) {
  start = from;
  end = to;
  Update();
}

void TargetingBeam::AnimateMainLaserIn(bool isPositiveEffect) {
  constexpr double fill = 0.35, settlesAfter = 2;
  const Color colour = Theme::Get().ColorOf(isPositiveEffect ? "good" : "danger");
  glow->colors = {colour.WithAlpha(0), colour.WithAlpha(0.6f)};
  core->colors = {colour.WithAlpha(0.3f), Color::White()};
  tip->Get<Graphic>()->color = colour;
  TweenTo(this, &TargetingBeam::reach, 1, fill).Ease(Easing::OutQuad);
  TweenTo(object().GetOrAdd<CanvasGroup>(), Property::Opacity, 0.3f, 0.5).Delay(settlesAfter);
}

void TargetingBeam::FadeMainLaserOut() {
  if (std::exchange(leaving, true)) return;
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  TweenTo(group, Property::Opacity, 0, 0.3).OnComplete([this] { object().Destroy(); });
}

void TargetingBeam::Update() {
  if (!start || !end) return FadeMainLaserOut();
  const Vec2 here = object().rect.Position().Flat();
  const Vec2 from = start->rect.WorldRect().Center() - here;
  const Vec2 to = from + (end->rect.WorldRect().Center() - here - from) * reach;
  glow->points = core->points = {from, to};
  tip->rect.SetAnchoredPosition(to);
}

void GameAgentOriginView::PlaySimpleTargetingBeamAppearOnly(const GameAgent* agent, Object& from,
                                                            Object& target, bool isPositiveEffect,
                                                            bool persistOnPlay) {
  auto& beam = Templates::Create<TargetingBeam>("Battle/TargetingBeam", object());
  beam.onPlayStayActive = persistOnPlay;
  beam.SetStartAndEnd(from, target);
  beam.AnimateMainLaserIn(isPositiveEffect);
  activeTargetingLines.push_back({agent, beam});
}

void GameAgentOriginView::TryClearAllSimpleTargetingBeams() {
  for (const Beam& beam : std::exchange(activeTargetingLines, {}))
    if (beam.line) beam.line->FadeMainLaserOut();
}

void GameAgentOriginView::ClearWithDelay(const GameAgent& agent, bool onPlay) {
  After(1, [this, &agent, onPlay] { Clear(agent, onPlay); });
}

void GameAgentOriginView::Clear(const GameAgent& agent, bool onPlay) {
  std::erase_if(activeTargetingLines, [&](const Beam& beam) {
    if (!beam.line) return true;
    if (beam.agent != &agent || (onPlay && beam.line->onPlayStayActive)) return false;
    beam.line->FadeMainLaserOut();
    return true;
  });
}
