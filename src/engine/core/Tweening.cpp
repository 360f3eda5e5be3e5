/*
 * Sets up new tweens and works out the path of a shake. Start ties a state to its target and lists
 * it with the world's tweens.
 */
#include "engine/core/Tweening.h"

#include <numbers>

#include "engine/core/Tweens.h"

std::shared_ptr<TweenState> Tweening::Start(std::shared_ptr<TweenState> state, const Referable* target,
                                            const Object* object, double seconds) {
  state->target = target;
  state->object = object;
  state->duration = seconds;
  World::Current().Get<Tweens>().Add(state);
  return state;
}

unsigned Tweening::ShakeSeed() {
  static unsigned last = 0;
  // Steps of 1000 keep the noise inputs of successive shakes apart, and give each its own first
  // direction.
  return last += 1000;
}

Vec3 Tweening::ShakeOffset(unsigned seed, double part, int swings, float randomness, bool fadeOut) {
  if (part >= 1) return {};
  const auto turningPoint = [&](int i) -> Vec3 {
    // The path begins and ends at the resting place.
    if (i <= 0 || i >= swings) return {};
    unsigned noise = (seed + static_cast<unsigned>(i)) * 2654435761u;
    noise = (noise ^ noise >> 15) * 2246822519u;
    // The top 24 bits, scaled to -1 up to 1, times the randomness in degrees.
    const float miss = (static_cast<float>(noise >> 8) / 8388608.0f - 1) * randomness;
    const float first = static_cast<float>(seed % 360000 / 1000) * 77;
    const float angle = (first + 180 * static_cast<float>(i) + miss) * std::numbers::pi_v<float> / 180;
    // With 5 swings the reach falls from 1 at the first point to 0.4 at the fourth.
    const float reach = fadeOut ? 1 - static_cast<float>(i - 1) / static_cast<float>(swings) : 1;
    return Vec3{std::cos(angle), std::sin(angle), i % 2 ? 1.0f : -1.0f} * reach;
  };
  const double place = part * swings;
  const int i = static_cast<int>(place);
  const Vec3 last = turningPoint(i);
  // At part 0.5 of 5 swings the place is 2.5, halfway between points 2 and 3.
  return last + (turningPoint(i + 1) - last) * static_cast<float>(place - i);
}
