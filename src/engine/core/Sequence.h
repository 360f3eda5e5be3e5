#pragma once
#include "engine/core/Tweens.h"

// Tweens one after another and beside each other, played as one tween.
//
//   Sequence(this)
//       .Append(TweenTo(chest, Property::Scale, 1.2f, 0.2))
//       .Join(TweenTo(glow, Property::Opacity, 1, 0.2))
//       .Interval(0.5)
//       .Call([this] { ShowContents(); })
//       .Loops(2, Loop::ThereAndBack);
//
// Tweens inside may have delays, loops and calls of their own, but an endless one lets nothing follow it.
// With Loop::AddUp each round starts from where the one before has left things. Played backwards, the calls
// between tweens stay silent.
class Sequence : public Tween {
 public:
  template <class Owner>
    requires(!std::is_base_of_v<Tween, std::remove_cvref_t<Owner>>)
  explicit Sequence(Owner&& owner) {
    if (auto* target = Tweening::Pointer(owner)) Begin(target, Tweening::ObjectOf(*target));
  }

  Sequence& Append(const Tween& tween);  // after all before it
  Sequence& Join(const Tween& tween);    // together with the one added last
  Sequence& Insert(double at, const Tween& tween);
  Sequence& Interval(double seconds);
  Sequence& Call(std::function<void()> call);
  Sequence& CallAt(double at, std::function<void()> call);

 private:
  class State;
  void Begin(const Referable* target, const Object* object);
  State* Steps() const;
};
