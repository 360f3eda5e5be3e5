#pragma once
#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Tween.h"

// Up to four numbers, so that layouts can animate places, colours and plain values alike.
struct AnimatedValue {
  std::array<float, 4> numbers{};

  AnimatedValue operator+(const AnimatedValue& other) const;
  AnimatedValue operator-(const AnimatedValue& other) const;
  AnimatedValue operator*(float factor) const;
  bool operator==(const AnimatedValue&) const = default;
};

// Something of an object that a layout can change over time by name: "scale", "color", "opacity".
//
//   AnimatedProperty::Add<PieChart>("part", &PieChart::part);
struct AnimatedProperty {
  std::string name;
  int size;  // how many numbers it has
  std::function<AnimatedValue(Object&)> get;
  std::function<void(Object&, const AnimatedValue&)> set;

  // Numbers or a colour; one number stands for all axes of a scale, and for the angle of a rotation.
  AnimatedValue Parse(std::string_view text) const;

  static const AnimatedProperty& Named(std::string_view name);  // throws when there is none
  static void Add(AnimatedProperty property);

  // Of a component: any member, property, or getter with its setter. Objects without it stay as they are.
  template <class Owner, class Getter, class Setter>
  static void Add(const std::string& name, Getter getter, Setter setter) {
    using Value = Tweening::ValueOf<Getter, Owner>;
    static_assert(sizeof(Value) % sizeof(float) == 0 && sizeof(Value) <= sizeof(AnimatedValue));
    const auto find = [](Object& object) {
      if constexpr (std::is_same_v<Owner, Object>) {
        return &object;
      } else {
        return object.Get<Owner>();
      }
    };
    Add({.name = name,
         .size = sizeof(Value) / sizeof(float),
         .get =
             [=](Object& object) {
               AnimatedValue value;
               if (Owner* owner = find(object)) {
                 const Value read = Tweening::Read(getter, *owner);
                 std::memcpy(&value, &read, sizeof read);
               }
               return value;
             },
         .set =
             [=](Object& object, const AnimatedValue& value) {
               Value written;
               std::memcpy(static_cast<void*>(&written), &value, sizeof written);
               if (Owner* owner = find(object)) Tweening::Write(setter, *owner, written);
             }});
  }
  template <class Owner, class Member>
  static void Add(const std::string& name, Member member) {
    Add<Owner>(name, member, member);
  }
};
