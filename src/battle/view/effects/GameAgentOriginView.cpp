#include "battle/view/effects/GameAgentOriginView.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<GameAgentOriginView> registered;
}

void GameAgentOriginView::PlaySimpleTargetingBeamAppearOnly(const GameAgent* agent, Object& from,
                                                            Object& target, bool isPositiveEffect,
                                                            bool persistOnPlay) {
  auto& line = Templates::Create<VFX_BaseLaserLine>("Game/VFX_ColorTintLine", object());
  line.SetMaterials(isPositiveEffect ? "positive" : "negative");
  line.onPlayStayActive = persistOnPlay;
  line.UpdateStartAndEndPositionEveryFrameFromGameObjects(from, target);
  line.SetWillDestroyAfterTransitionOut();
  line.WillSettleToAlphaValueAfterDelay(0.3f, 2);
  line.AnimateMainLaserIn();
  activeTargetingLines.push_back({agent, line});
}

bool GameAgentOriginView::TryClearAllSimpleTargetingBeams() {
  const std::vector<Beam> beams = std::exchange(activeTargetingLines, {});
  for (const Beam& beam : beams)
    if (beam.line) beam.line->FadeMainLaserOut();
  return !beams.empty();
}

void GameAgentOriginView::ClearWithDelay(const GameAgent& agent, bool onPlay) {
  Timer& pending = clearing[{&agent, onPlay}];
  pending.Cancel();
  pending = After(1, [this, agent = &agent, onPlay] { Clear(agent, onPlay); });
}

void GameAgentOriginView::Clear(const GameAgent* agent, bool onPlay) {
  std::erase_if(activeTargetingLines, [&](const Beam& beam) {
    if (!beam.line) return true;
    if (beam.agent != agent || (onPlay && beam.line->onPlayStayActive)) return false;
    beam.line->FadeMainLaserOut();
    return true;
  });
}
