#include "battle/view/effects/VFX_BaseLaserLine.h"

#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"

namespace {
Registered<VFX_BaseLaserLine> registered;

constexpr VFX_BaseLaserLine::Look looks[] = {
    {"positive", "good", nullptr},        {"negative", "danger", nullptr},
    {"neutral", "ink", nullptr},          {"LOL", "albumLOL", "albumLOLLight"},
    {"SEA", "albumSEA", nullptr},         {"PAL", "albumPAL", "albumPALLight"},
    {"EXP", "albumEXP", "albumEXPLight"}, {"SCI", "albumSCI", nullptr},
    {"ARTS", "albumARTS", nullptr},       {"SPA", "albumSPA", nullptr},
};

const double fillTime = VFX_BaseLaserLine::GetTargetingLineAnimationTime();
constexpr double fullyExtendedPauseTime = 0.5;
}  // namespace

std::span<const VFX_BaseLaserLine::Look> VFX_BaseLaserLine::Looks() { return looks; }

void VFX_BaseLaserLine::Bind(Binder& bind) {
  bind("glow", mainLine)("core", core)("secondaryLine", secondaryLine)("tip", tip);
  group = object().GetOrAdd<CanvasGroup>();
}

void VFX_BaseLaserLine::SetMaterials(std::string_view name) {
  const auto* look = std::ranges::find(looks, name, &Look::name);
  if (look == std::end(looks)) return;
  const Color colour = Theme::Get().ColorOf(look->colour);
  mainLine->colors = {colour.WithAlpha(0), colour.WithAlpha(0.6f)};
  core->colors = {colour.WithAlpha(0.3f), Color::White()};
  tip->Get<Graphic>()->color = colour;
  secondaryLine->object().SetActive(bool{look->secondary});
  if (look->secondary) secondaryLine->color = Theme::Get().ColorOf(look->secondary);
}

// --- Where it lies ---

void VFX_BaseLaserLine::SetStartAndEnd(Vec2 start, Vec2 end) {
  originPoint = start;
  targetPoint = end;
  Redraw();
}

void VFX_BaseLaserLine::UpdateStartAndEndPositionEveryFrameFromGameObjects(Object& start, Object& end) {
  originObjectToTrack = start;
  targetObjectToTrack = end;
  willUpdatePositionsEveryFrame = true;
  Update();
}

void VFX_BaseLaserLine::Update() {
  if (!willUpdatePositionsEveryFrame) return Redraw();
  if (originObjectToTrack && targetObjectToTrack)
    return SetStartAndEnd(originObjectToTrack->rect.WorldRect().Center(),
                          targetObjectToTrack->rect.WorldRect().Center());
  StopUpdatingPosition();
  FadeMainLaserOut();
}

void VFX_BaseLaserLine::Redraw() {
  const Vec2 here = object().rect.Position().Flat();
  const Vec2 from = originPoint - here, way = (targetPoint - originPoint) * fill;
  const Vec2 to = from + way;
  mainLine->points = core->points = {from, to};
  tip->rect.SetAnchoredPosition(to);
  if (!secondaryLine->object().ActiveSelf()) return;
  // Winds around the first.
  constexpr float width = 26, wave = 70;
  const float length = way.Length();
  const Vec2 across = length > 0 ? Vec2{-way.y, way.x} * (width / length) : Vec2{};
  const int steps = std::max(1, static_cast<int>(length / wave * 4));
  secondaryLine->points.clear();
  for (int i = 0; i <= steps; i++)
    secondaryLine->points.push_back(from + way * (static_cast<float>(i) / static_cast<float>(steps)) +
                                    across * std::sin(static_cast<float>(i) * 1.5707963f));
}

// --- How it comes and goes ---

void VFX_BaseLaserLine::Begin(float newFill, float alpha) {
  KillTweens(*this);
  KillTweens(group);
  fill = newFill;
  group->opacity = alpha;
  isLineFullyExtended = false;
}

Tween VFX_BaseLaserLine::Fill(float to) {
  Begin(1 - to, 1);
  return TweenTo(this, &VFX_BaseLaserLine::fill, to, fillTime).Ease(Easing::Linear);
}

void VFX_BaseLaserLine::AnimateMainLaserIn() {
  Fill(1).OnComplete([this] { OnLaserArrivedAtTarget(); });
}

void VFX_BaseLaserLine::AnimateMainLaserOut() {
  Fill(0).OnComplete([this] { OnLaserRemovedFromTarget(); });
}

void VFX_BaseLaserLine::FadeMainLaserIn() {
  Begin(1, 0);
  TweenTo(group, Property::Opacity, 1, fillTime).Ease(Easing::Linear).OnComplete([this] {
    OnLaserArrivedAtTarget();
  });
}

void VFX_BaseLaserLine::FadeMainLaserOut() {
  Begin(1, 1);
  TweenTo(group, Property::Opacity, 0, fillTime).Ease(Easing::Linear).OnComplete([this] {
    OnLaserRemovedFromTarget();
  });
}

void VFX_BaseLaserLine::FadeMainLaserToValue(float alphaValue, double seconds, double delay) {
  TweenTo(group, Property::Opacity, alphaValue, seconds).Ease(Easing::Linear).Delay(delay);
}

void VFX_BaseLaserLine::AnimateLaserInAndOut() {
  ComeAndLeave(&VFX_BaseLaserLine::AnimateMainLaserIn, &VFX_BaseLaserLine::AnimateMainLaserOut);
}
void VFX_BaseLaserLine::AnimateLaserAndFadeOut() {
  ComeAndLeave(&VFX_BaseLaserLine::AnimateMainLaserIn, &VFX_BaseLaserLine::FadeMainLaserOut);
}
void VFX_BaseLaserLine::FadeLaserInAndOut() {
  ComeAndLeave(&VFX_BaseLaserLine::FadeMainLaserIn, &VFX_BaseLaserLine::FadeMainLaserOut);
}

void VFX_BaseLaserLine::ComeAndLeave(Step come, Step leave) {
  (this->*come)();
  TweenTo(this, &VFX_BaseLaserLine::fill, 1, 0)
      .Delay(fillTime + fullyExtendedPauseTime)
      .OnComplete([this, leave] { (this->*leave)(); });
}

void VFX_BaseLaserLine::OnLaserArrivedAtTarget() {
  isLineFullyExtended = true;
  if (settle) FadeMainLaserToValue(settle->alpha, 0.5, settle->delay);
}

void VFX_BaseLaserLine::OnLaserRemovedFromTarget() {
  Begin(0, 1);
  if (willDestroyAfterTransitionOut) object().Destroy();
}
