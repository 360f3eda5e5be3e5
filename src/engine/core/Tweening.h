#pragma once
#include <optional>

#include "engine/core/TweenProperty.h"
#include "engine/core/TweenState.h"

// How tweens read, mix and write values of any type; what stands in Tween.h is made of this.
struct Tweening {
  template <class T>
  static T Blend(const T& from, const T& to, double part) {
    if constexpr (std::is_same_v<T, Color>) {
      return Mix(from, to, static_cast<float>(part));
    } else if constexpr (std::is_integral_v<T>) {
      return static_cast<T>(std::llround(static_cast<double>(from) + static_cast<double>(to - from) * part));
    } else if constexpr (std::is_floating_point_v<T>) {
      return part == 1 ? to : static_cast<T>(from + (to - from) * part);
    } else {
      return part == 1 ? to : from + (to - from) * static_cast<float>(part);
    }
  }

  template <class T>
  static T Sum(const T& from, const T& by) {
    if constexpr (std::is_same_v<T, Color>) {
      return {from.r + by.r, from.g + by.g, from.b + by.b, from.a + by.a};
    } else {
      return from + by;
    }
  }

  template <class T>
  struct IsRef : std::false_type {};
  template <class T>
  struct IsRef<Ref<T>> : std::true_type {};

  template <class T>
  static auto* Pointer(T&& target) {
    if constexpr (IsRef<std::remove_cvref_t<T>>::value) {
      return target.Get();
    } else if constexpr (std::is_pointer_v<std::remove_cvref_t<T>>) {
      return target;
    } else {
      return &target;
    }
  }
  template <class T>
  using Pointee = std::remove_pointer_t<decltype(Pointer(std::declval<T>()))>;

  // A getter or setter is a property, a member, a member function or any function of the value alone.
  template <class Getter, class Target>
  static auto Read(const Getter& getter, Target& target) {
    if constexpr (requires { getter.Get(target); }) {
      return getter.Get(target);
    } else if constexpr (std::is_invocable_v<Getter, Target&>) {
      return std::invoke(getter, target);
    } else {
      return getter();
    }
  }
  template <class Setter, class Target, class T>
  static void Write(const Setter& setter, Target& target, const T& value) {
    if constexpr (requires { setter.Set(target, value); }) {
      setter.Set(target, value);
    } else if constexpr (std::is_member_object_pointer_v<Setter>) {
      target.*setter = value;
    } else if constexpr (std::is_invocable_v<const Setter&, Target&, const T&>) {
      std::invoke(setter, target, value);
    } else {
      setter(value);
    }
  }

  template <class Getter, class Target>
  using ValueOf = std::remove_cvref_t<decltype(Read(std::declval<Getter>(), std::declval<Target&>()))>;

  // What the caller writes for the value, so that braces and plain numbers do.
  template <class Getter, class Target>
  struct ArgumentOf {
    using Type = ValueOf<Getter, Target>;
  };
  template <class Getter, class Target>
    requires requires { typename Getter::Argument; }
  struct ArgumentOf<Getter, Target> {
    using Type = typename Getter::Argument;
  };
  template <class Getter, class Target>
  using Argument = typename ArgumentOf<Getter, Pointee<Target>>::Type;

  template <class Target, class Getter, class Setter>
  class ValueTween : public TweenState {
   public:
    using Value = ValueOf<Getter, Target>;
    ValueTween(Target& changed, Getter getter, Setter setter, Value to)
        : changed(changed), getter(std::move(getter)), setter(std::move(setter)), goal(std::move(to)) {}

   private:
    void Begin() override {
      from = Read(getter, changed);
      to = relative ? Sum(from, goal) : goal;
      if constexpr (requires { Getter::Destination(from, to); }) {
        if (!relative) to = Getter::Destination(from, to);
      }
    }
    void Show(double part, int round) override {
      const double way = easing(static_cast<float>(part));
      Write(setter, changed, Blend(from, to, loop == Loop::AddUp ? way + round : way));
    }

    Target& changed;
    Getter getter;
    Setter setter;
    Value goal, from{}, to{};
  };

  // Sets it going.
  static std::shared_ptr<TweenState> Start(std::shared_ptr<TweenState> state, const Referable* target,
                                           const Object* object, double seconds);
  static const Object* ObjectOf(const Object& object) { return &object; }
  static const Object* ObjectOf(const Component& component) { return &component.object(); }

  // Offset number i of a shake, each about opposite to the one before.
  static Vec3 ShakeOffset(unsigned seed, double part, int swings, float randomness, bool fadeOut);
  static unsigned ShakeSeed();
};
