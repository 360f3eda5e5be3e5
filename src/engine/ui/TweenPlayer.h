#pragma once
#include "engine/ui/AnimatedProperty.h"
#include "engine/ui/Markup.h"

// A tween whose values stand in the layout, inside the element that it moves. There may be several.
//
//   <Image id="glow">
//     <TweenPlayer property="scale" from="1" to="1.2" duration="0.4" easing="inOutSine" loops="-1"
//                  loop="thereAndBack" autoplay="true"/>
//   </Image>
//
// Code may change the fields; they count from the next start.
class TweenPlayer : public Component, public ReadsMarkup {
 public:
  TweenPlayer() = default;
  TweenPlayer(const TweenPlayer& other);

  const AnimatedProperty* property = nullptr;
  std::optional<AnimatedValue> from;  // none: from where it is
  AnimatedValue to;
  double duration = 1, delay = 0;
  Easing easing;
  int loops = 1;
  Loop loop = Loop::Restart;
  bool relative = false;
  bool autoplay = false;  // at each showing
  bool autoKill = true;   // begins anew when it is played after its end; else it stays there
  Event<> completed;

  void Play();  // or goes on when paused
  void Restart();
  void PlayBackwards();  // from where it has come to
  void Pause() { tween.Pause(); }
  bool Playing() const { return tween.Playing(); }

  void Read(const Markup& markup) override;
  void OnEnable() override;

 private:
  Tween tween;
  bool hasEnded = false;
};
