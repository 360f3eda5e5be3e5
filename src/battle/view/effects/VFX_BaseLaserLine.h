#pragma once
#include <span>

#include "engine/core/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Line.h"
#include "engine/ui/ThemeColour.h"

// A straight line of light, from who acts to what is acted on. It grows out of its start, may settle to a
// lower opacity, and goes by shrinking back or by fading. Its looks are entries of a table.
class VFX_BaseLaserLine : public Component {
 public:
  struct Look {
    const char* name;
    ThemeColour colour;
    ThemeColour secondary;  // of a second line around the first, if any
  };
  static std::span<const Look> Looks();

  static constexpr float LaserExpandSpeed = 7;  // lengths a second
  static double GetTargetingLineAnimationTime() { return 1 / LaserExpandSpeed; }

  bool onPlayStayActive = false;  // stays while cards are being placed

  void SetMaterials(std::string_view look);  // an unknown one changes nothing
  void SetStartAndEnd(Vec2 start, Vec2 end);
  // Goes by itself when one of them is gone.
  void UpdateStartAndEndPositionEveryFrameFromGameObjects(Object& start, Object& end);
  void StopUpdatingPosition() { willUpdatePositionsEveryFrame = false; }

  void AnimateMainLaserIn();
  void AnimateMainLaserOut();  // back to its start
  void FadeMainLaserIn();
  void FadeMainLaserOut();
  void FadeMainLaserToValue(float alphaValue, double seconds, double delay);
  void AnimateLaserInAndOut();
  void AnimateLaserAndFadeOut();
  void FadeLaserInAndOut();
  bool IsLineFullyExtended() const { return isLineFullyExtended; }

  void WillSettleToAlphaValueAfterDelay(float alphaValue, double delay) { settle = {alphaValue, delay}; }
  void DisableWillSettleAlpha() { settle.reset(); }
  void SetWillDestroyAfterTransitionOut() { willDestroyAfterTransitionOut = true; }

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  struct Settle {
    float alpha;
    double delay;
  };
  Ref<Line> mainLine, core, secondaryLine;
  Ref<Object> tip, originObjectToTrack, targetObjectToTrack;
  Ref<CanvasGroup> group;
  Vec2 originPoint, targetPoint;
  float fill = 0;  // 0 to 1, towards the target
  std::optional<Settle> settle;
  bool willUpdatePositionsEveryFrame = false, willDestroyAfterTransitionOut = false;
  bool isLineFullyExtended = false;

  void Begin(float newFill, float alpha);
  Tween Fill(float to);
  void OnLaserArrivedAtTarget();
  void OnLaserRemovedFromTarget();
  using Step = void (VFX_BaseLaserLine::*)();
  void ComeAndLeave(Step come, Step leave);  // with a pause between them
  void Redraw();
};
