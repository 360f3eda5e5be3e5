#include "engine/core/Easing.h"

#include <numbers>
#include <stdexcept>

namespace {
constexpr float pi = std::numbers::pi_v<float>;

// Each family is given by its way in; the way out is the same, seen from the end.
float Sine(float t) { return 1 - std::cos(t * pi / 2); }
template <int power>
float Power(float t) {
  float result = t;
  for (int i = 1; i < power; ++i) result *= t;
  return result;
}
float Back(float t) {
  constexpr float overshoot = 1.70158f;
  return t * t * ((overshoot + 1) * t - overshoot);
}
float Bounce(float t) {
  constexpr float steepness = 7.5625f;
  const float left = 1 - t;
  for (const auto& [end, middle, height] :
       {std::array{1 / 2.75f, 0.0f, 0.0f}, {2 / 2.75f, 1.5f, 0.75f}, {2.5f / 2.75f, 2.25f, 0.9375f}}) {
    if (left < end) return 1 - (steepness * (left - middle / 2.75f) * (left - middle / 2.75f) + height);
  }
  const float last = left - 2.625f / 2.75f;
  return 1 - (steepness * last * last + 0.984375f);
}
float Elastic(float t) {
  constexpr float period = 0.3f;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}

// Exact at both ends, whatever the rounding between.
template <float (*in)(float)>
float In(const Easing&, float t) {
  return t <= 0 ? 0 : t >= 1 ? 1 : in(t);
}
template <float (*in)(float)>
float Out(const Easing&, float t) {
  return t <= 0 ? 0 : t >= 1 ? 1 : 1 - in(1 - t);
}
template <float (*in)(float)>
float InOut(const Easing&, float t) {
  return t <= 0 ? 0 : t >= 1 ? 1 : t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
}  // namespace

constinit const Easing Easing::Linear{[](const Easing&, float t) { return t; }};
constinit const Easing Easing::InSine{&In<Sine>}, Easing::OutSine{&Out<Sine>},
    Easing::InOutSine{&InOut<Sine>};
constinit const Easing Easing::InQuad{&In<Power<2>>}, Easing::OutQuad{}, Easing::InOutQuad{&InOut<Power<2>>};
constinit const Easing Easing::InCubic{&In<Power<3>>}, Easing::OutCubic{&Out<Power<3>>},
    Easing::InOutCubic{&InOut<Power<3>>};
constinit const Easing Easing::InQuart{&In<Power<4>>}, Easing::OutQuart{&Out<Power<4>>},
    Easing::InOutQuart{&InOut<Power<4>>};
constinit const Easing Easing::InQuint{&In<Power<5>>}, Easing::OutQuint{&Out<Power<5>>},
    Easing::InOutQuint{&InOut<Power<5>>};
constinit const Easing Easing::InBack{&In<Back>}, Easing::OutBack{&Out<Back>},
    Easing::InOutBack{&InOut<Back>};
constinit const Easing Easing::InBounce{&In<Bounce>}, Easing::OutBounce{&Out<Bounce>},
    Easing::InOutBounce{&InOut<Bounce>};
constinit const Easing Easing::InElastic{&In<Elastic>}, Easing::OutElastic{&Out<Elastic>},
    Easing::InOutElastic{&InOut<Elastic>};

Easing Easing::Curve(std::vector<Vec2> points) {
  if (points.empty()) throw std::invalid_argument("a curve needs a point");
  Easing easing(&OnCurve);
  easing.points = std::make_shared<const std::vector<Vec2>>(std::move(points));
  return easing;
}

Easing Easing::Punch(int swings, float elasticity) {
  Easing easing(&Swing);
  easing.swings = std::max(swings, 2);
  easing.elasticity = elasticity;
  return easing;
}

float Easing::OnCurve(const Easing& easing, float time) {
  const auto& points = *easing.points;
  const auto next = std::ranges::upper_bound(points, time, {}, &Vec2::x);
  if (next == points.begin()) return points.front().y;
  if (next == points.end()) return points.back().y;
  const auto slope = [&](size_t i) {
    const Vec2 way = points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0];
    return way.x > 0 ? way.y / way.x : 0;
  };
  const size_t i = static_cast<size_t>(next - points.begin()) - 1;
  const float span = next->x - points[i].x, t = (time - points[i].x) / span;
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * points[i].y + (t3 - 2 * t2 + t) * span * slope(i) +
         (3 * t2 - 2 * t3) * next->y + (t3 - t2) * span * slope(i + 1);
}

float Easing::Swing(const Easing& easing, float time) {
  const int swings = easing.swings;
  const auto turningPoint = [&](int i) {
    if (i <= 0 || i >= swings) return 0.0f;
    const float reach = 1 - static_cast<float>(i - 1) / static_cast<float>(swings);
    return i % 2 ? reach : -reach * easing.elasticity;
  };
  if (time <= 0 || time >= 1) return 0;
  const float place = time * static_cast<float>(swings);
  const int i = static_cast<int>(place);
  const float smooth = (1 - std::cos((place - static_cast<float>(i)) * pi)) / 2;
  return turningPoint(i) + (turningPoint(i + 1) - turningPoint(i)) * smooth;
}

Easing Easing::Named(std::string_view name) {
  static const std::pair<std::string_view, const Easing&> all[]{{"linear", Linear},
                                                                {"inSine", InSine},
                                                                {"outSine", OutSine},
                                                                {"inOutSine", InOutSine},
                                                                {"inQuad", InQuad},
                                                                {"outQuad", OutQuad},
                                                                {"inOutQuad", InOutQuad},
                                                                {"inCubic", InCubic},
                                                                {"outCubic", OutCubic},
                                                                {"inOutCubic", InOutCubic},
                                                                {"inQuart", InQuart},
                                                                {"outQuart", OutQuart},
                                                                {"inOutQuart", InOutQuart},
                                                                {"inQuint", InQuint},
                                                                {"outQuint", OutQuint},
                                                                {"inOutQuint", InOutQuint},
                                                                {"inBack", InBack},
                                                                {"outBack", OutBack},
                                                                {"inOutBack", InOutBack},
                                                                {"inBounce", InBounce},
                                                                {"outBounce", OutBounce},
                                                                {"inOutBounce", InOutBounce},
                                                                {"inElastic", InElastic},
                                                                {"outElastic", OutElastic},
                                                                {"inOutElastic", InOutElastic}};
  for (const auto& [known, easing] : all) {
    if (std::ranges::equal(known, name, {}, ::tolower, ::tolower)) return easing;
  }
  throw std::invalid_argument(fmt::format("no easing is named '{}'", name));
}
