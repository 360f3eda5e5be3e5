/*
 * Turns finger movement into a place along one direction and lets it coast or spring back
 * afterwards. During a drag the finger sets the position and Step only measures its speed; after
 * the release Step spends that speed. Step therefore has to run during the drag too, or a swipe
 * ends without speed.
 */
#include "engine/ui/ScrollAxis.h"

namespace {
constexpr double stiffness = 20;          // of the spring at the ends
constexpr double keptEachSecond = 0.135;  // of the speed
constexpr double slowest = 2;             // units a second that still count as moving
constexpr double stretch = 0.55;
}  // namespace

double ScrollAxis::Clamped(double place) const {
  return endless ? place : std::clamp(place, 0.0, std::max(end, 0.0));
}

void ScrollAxis::Set(double place) {
  position = pulled = last = place;
  velocity = 0;
}

double ScrollAxis::Resisted(double place) const {
  const double inside = Clamped(place), beyond = std::abs(place - inside);
  if (beyond == 0) return place;
  if (!elastic) return inside;
  // Approaches one view beyond the end: with a view of 1000, a pull of 1000 past it shows as 1000
  // * (1 - 1 / 1.55), about 355.
  return inside + std::copysign(view * (1 - 1 / (beyond * stretch / view + 1)), place - inside);
}

double ScrollAxis::Unresisted(double place) const {
  // The inverse of Resisted, so that content caught beyond an end doesn't jump. The cap at 0.99
  // keeps the divisor above zero.
  const double inside = Clamped(place), beyond = std::min(std::abs(place - inside), view * 0.99);
  if (beyond == 0) return place;
  return inside + std::copysign((1 / (1 - beyond / view) - 1) * view / stretch, place - inside);
}

void ScrollAxis::BeginDrag() {
  dragged = true;
  velocity = 0;
  last = position;
  pulled = Unresisted(position);
}

void ScrollAxis::DragBy(double way) {
  if (!dragged) return;
  pulled += way;
  position = Resisted(pulled);
}

void ScrollAxis::EndDrag() {
  dragged = false;
  if (!inertia) velocity = 0;
}

void ScrollAxis::Step(double seconds) {
  if (seconds <= 0) return;
  if (dragged) {
    // Averaged over a few frames: the last movements of a finger are uneven.
    velocity += ((position - last) / seconds - velocity) * (1 - std::exp(-seconds / 0.04));
    last = position;
    return;
  }
  const double goal = Clamped(position);
  if (goal != position && elastic) {
    // A critically damped spring, solved exactly, so that a long frame doesn't make it unstable.
    const double away = position - goal, push = (velocity + stiffness * away) * seconds;
    const double fading = std::exp(-stiffness * seconds);
    velocity = (velocity - stiffness * push) * fading;
    position = goal + (away + push) * fading;
    if (std::abs(position - goal) < 0.2 && std::abs(velocity) < 20) Set(goal);
    return;
  }
  if (velocity != 0) {
    const double kept = std::pow(keptEachSecond, seconds);
    // The integral of the fading speed, independent of the frame rate: 1000 units a second go
    // about 432 units in the first second.
    position += velocity * (kept - 1) / std::log(keptEachSecond);
    velocity *= kept;
    if (std::abs(velocity) < slowest) velocity = 0;
  }
  if (!elastic && Clamped(position) != position) Set(Clamped(position));
}
