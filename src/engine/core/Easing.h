#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/Geometry.h"

// How a movement is spread over its time: takes the part of the time, 0 to 1, to the part of the way.
class Easing {
 public:
  static const Easing Linear;
  static const Easing InSine, OutSine, InOutSine;
  static const Easing InQuad, OutQuad, InOutQuad;
  static const Easing InCubic, OutCubic, InOutCubic;
  static const Easing InQuart, OutQuart, InOutQuart;
  static const Easing InQuint, OutQuint, InOutQuint;
  static const Easing InBack, OutBack, InOutBack;
  static const Easing InBounce, OutBounce, InOutBounce;
  static const Easing InElastic, OutElastic, InOutElastic;

  // A curve through points of time and way, in the order of their times, smooth between them.
  static Easing Curve(std::vector<Vec2> points);
  // There and back several times, ever less far; `elasticity` is how far it goes beyond the start.
  static Easing Punch(int swings, float elasticity);
  // By the name it has here, in any letter case: "outBack". Throws when there is none.
  static Easing Named(std::string_view name);

  constexpr Easing();  // OutQuad
  float operator()(float time) const { return function(*this, time); }

 private:
  using Function = float (*)(const Easing&, float);
  constexpr explicit Easing(Function function) : function(function) {}
  static float Quad(const Easing&, float time) { return time * (2 - time); }
  static float OnCurve(const Easing& easing, float time);
  static float Swing(const Easing& easing, float time);

  Function function;
  int swings = 0;
  float elasticity = 0;
  std::shared_ptr<const std::vector<Vec2>> points;
};

constexpr Easing::Easing() : Easing(&Easing::Quad) {}
