#pragma once
#include "engine/core/Component.h"
#include "engine/core/Tweening.h"

// A change over time. It starts by itself and ends with its target; the handle may be dropped.
//
//   TweenTo(panel, Property::AnchoredY, 0, 0.3).Ease(Easing::OutBack).OnComplete([this] { ready = true; });
//   TweenTo(image, Property::Opacity, 0, 0.5).Delay(0.2);
//   TweenTo(bar, &Bar::fill, 1, 0.5);                              // any member
//   TweenTo(bar, &Bar::Amount, &Bar::SetAmount, 1, 0.5);           // any getter and setter
//   TweenValue(this, 0, score, 1.0, [this](int shown) { label->SetText(std::to_string(shown)); });
//   co_await TweenTo(card, Property::Scale, 1.2f, 0.2);
//
// Targets are objects and components, by reference, pointer or Ref; an empty one gives an empty handle, on
// which every call is harmless. The value at the start is read when the delay is over. Easing::OutQuad unless
// told otherwise.
class Tween {
 public:
  static constexpr int Endless = -1;

  Tween() = default;
  explicit Tween(std::shared_ptr<TweenState> state) : state(std::move(state)) {}

  Tween& Ease(Easing easing) {
    return With([&](auto& s) { s.easing = std::move(easing); });
  }
  Tween& Delay(double seconds) {
    return With([&](auto& s) { s.delay = seconds; });
  }
  Tween& Loops(int count, Loop loop = Loop::Restart) {
    return With([&](auto& s) { s.loops = count, s.loop = loop; });
  }
  // The value counts from where the target is at the start: a turn by 90, a move by 20.
  Tween& Relative() {
    return With([](auto& s) { s.relative = true; });
  }
  Tween& OnStart(std::function<void()> call) {
    return With([&](auto& s) { s.onStart = std::move(call); });
  }
  Tween& OnUpdate(std::function<void()> call) {
    return With([&](auto& s) { s.onUpdate = std::move(call); });
  }
  Tween& OnComplete(std::function<void()> call) {
    return With([&](auto& s) { s.onComplete = std::move(call); });
  }

  void Pause() {
    With([](auto& s) { s.paused = true; });
  }
  // On from where it stands, also after it has reached an end.
  void Play() { Run(false); }
  void PlayBackwards() { Run(true); }
  void Restart();
  void Complete();  // shows the end now, and calls OnComplete
  void Kill();      // leaves things as they are, and calls nothing

  bool Playing() const { return Alive() && !state->paused; }
  // Neither ended nor killed; it may be paused.
  bool Alive() const { return state && !state->Gone() && !state->Finished(); }

 private:
  friend class Sequence;
  template <class Change>
  Tween& With(Change&& change) {
    if (state) change(*state);
    return *this;
  }
  void Run(bool backwards);

  std::shared_ptr<TweenState> state;
};

// Goes on in the frame after its end.
Wait operator co_await(const Tween& tween);
Wait Until(Tween tween);

// By getter and setter.
template <class Target, class Getter, class Setter>
Tween TweenTo(Target&& target, Getter getter, Setter setter, Tweening::Argument<Getter, Target> to,
              double seconds) {
  using Changed = Tweening::Pointee<Target>;
  Changed* changed = Tweening::Pointer(target);
  if (!changed) return {};
  auto state = std::make_shared<Tweening::ValueTween<Changed, Getter, Setter>>(*changed, std::move(getter),
                                                                               std::move(setter), to);
  return Tween(Tweening::Start(std::move(state), changed, Tweening::ObjectOf(*changed), seconds));
}

// By property or member.
template <class Target, class Changed>
Tween TweenTo(Target&& target, Changed property, Tweening::Argument<Changed, Target> to, double seconds) {
  return TweenTo(std::forward<Target>(target), property, property, to, seconds);
}

// A number, colour or place of nobody's own: the setter gets each step. Ends with the owner.
template <class Owner, class T, class Setter>
Tween TweenValue(Owner&& owner, T from, std::type_identity_t<T> to, double seconds, Setter setter) {
  return TweenTo(
      std::forward<Owner>(owner), [from] { return from; }, std::move(setter), to, seconds);
}

// Out by an amount, and back in ever smaller swings. `vibrato` is the number of swings a second; elasticity
// 0 never goes beyond the start.
template <class Target, class Changed>
Tween Punch(Target&& target, Changed property, Tweening::Argument<Changed, Target> amount, double seconds,
            int vibrato = 10, float elasticity = 1) {
  return TweenTo(std::forward<Target>(target), property, amount, seconds)
      .Relative()
      .Ease(Easing::Punch(static_cast<int>(vibrato * seconds), elasticity));
}

// In all directions about the place where it is, and ends there. Randomness, in degrees, is how far each
// swing may miss the way straight back.
template <class Target, class Changed>
Tween Shake(Target&& target, Changed property, Vec3 strength, double seconds, int vibrato = 10,
            float randomness = 90, bool fadeOut = true) {
  auto* changed = Tweening::Pointer(target);
  if (!changed) return {};
  using Value = Tweening::ValueOf<Changed, std::remove_reference_t<decltype(*changed)>>;
  const int swings = std::max(2, static_cast<int>(vibrato * seconds));
  const auto start = std::make_shared<std::optional<Value>>();
  return TweenTo(
             changed, [] { return 0.0f; },
             [=, seed = Tweening::ShakeSeed()](float part) {
               if (!*start) *start = Tweening::Read(property, *changed);
               const Vec3 way = Tweening::ShakeOffset(seed, part, swings, randomness, fadeOut);
               const Vec3 offset{way.x * strength.x, way.y * strength.y, way.z * strength.z};
               if constexpr (std::is_same_v<Value, Vec2>) {
                 Tweening::Write(property, *changed, **start + offset.Flat());
               } else if constexpr (std::is_same_v<Value, float>) {
                 Tweening::Write(property, *changed, **start + offset.x);
               } else {
                 Tweening::Write(property, *changed, **start + offset);
               }
             },
             1.0f, seconds)
      .Ease(Easing::Linear);
}
