/*
 * Names the things a tween can change and says how to read and write each. The names are empty
 * constexpr objects whose types carry static Get and Set, so the choice is made at compile time
 * and nothing is stored per target. Rectangle properties go through RectOf, which takes an object
 * or a component alike; the rest use members of the target itself. Argument and Destination are
 * extras that a property adds where its input or its path needs special care.
 */
#pragma once
#include "engine/core/Object.h"
#include "engine/draw/Color.h"

// A scale or a turn is often one number: the same on all axes, or about the axis that points at the player.
struct ScaleValue : Vec3 {
  // Implicit, so that a plain 1.2f can be passed as a scale and becomes 1.2 on all three axes.
  ScaleValue(float all) : Vec3(all, all, all) {}
  // Two numbers leave the depth at 1.
  ScaleValue(float x, float y, float z = 1) : Vec3(x, y, z) {}
  ScaleValue(Vec3 value) : Vec3(value) {}
};
struct TurnValue : Vec3 {
  // One number asks for 0 about x and y, so a tilt there is turned back as well.
  TurnValue(float degrees) : Vec3(0, 0, degrees) {}
  TurnValue(float x, float y, float z) : Vec3(x, y, z) {}
  TurnValue(Vec3 degrees) : Vec3(degrees) {}
};

// What can be changed over time by name. A property offers Get and Set for a target, and says with Argument
// what it takes. Those of the rectangle work for an object and for every component of one.
struct Property {
  static RectTransform& RectOf(Object& object) { return object.rect; }
  static RectTransform& RectOf(Component& component) { return component.object().rect; }

  // Takes a getter and a setter of RectTransform as template arguments, so a new property of the
  // rectangle needs just one line below.
  template <auto get, auto set>
  struct OfRect {
    template <class Target>
    static auto Get(Target& target) {
      // The auto return type makes this a copy, so a starting value doesn't change with later
      // writes.
      return (RectOf(target).*get)();
    }
    template <class Target, class Value>
    static void Set(Target& target, const Value& value) {
      (RectOf(target).*set)(value);
    }
  };
  // One axis; the others may change meanwhile.
  template <class Whole, auto axis>
  struct Axis {
    template <class Target>
    static float Get(Target& target) {
      // The axis must be a member of what Whole's Get returns: Vec2 for anchored places and sizes,
      // Vec3 for the others.
      return Whole::Get(target).*axis;
    }
    template <class Target>
    static void Set(Target& target, float value) {
      // Read anew at each write. With a size of 100 by 40, setting Width to 150 writes 150 by 40;
      // if Height has moved to 50 by the next step, that 50 is kept.
      auto whole = Whole::Get(target);
      whole.*axis = value;
      Whole::Set(target, whole);
    }
  };

  using WorldPlace = OfRect<&RectTransform::Position, &RectTransform::SetPosition>;
  using LocalPlace = OfRect<&RectTransform::LocalPosition, &RectTransform::SetLocalPosition>;
  using AnchoredPlace = OfRect<&RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition>;
  using Size = OfRect<&RectTransform::SizeDelta, &RectTransform::SetSizeDelta>;

  static constexpr WorldPlace Position{};
  static constexpr Axis<WorldPlace, &Vec3::x> X{};
  static constexpr Axis<WorldPlace, &Vec3::y> Y{};
  static constexpr LocalPlace LocalPosition{};
  static constexpr Axis<LocalPlace, &Vec3::x> LocalX{};
  static constexpr Axis<LocalPlace, &Vec3::y> LocalY{};
  static constexpr Axis<LocalPlace, &Vec3::z> LocalZ{};
  static constexpr AnchoredPlace AnchoredPosition{};
  static constexpr Axis<AnchoredPlace, &Vec2::x> AnchoredX{};
  static constexpr Axis<AnchoredPlace, &Vec2::y> AnchoredY{};
  static constexpr OfRect<&RectTransform::AnchoredPosition3D, &RectTransform::SetAnchoredPosition3D>
      AnchoredPosition3D{};
  static constexpr Size SizeDelta{};
  static constexpr Axis<Size, &Vec2::x> Width{};
  static constexpr Axis<Size, &Vec2::y> Height{};
  static constexpr OfRect<&RectTransform::OffsetMin, &RectTransform::SetOffsetMin> OffsetMin{};
  static constexpr OfRect<&RectTransform::OffsetMax, &RectTransform::SetOffsetMax> OffsetMax{};
  static constexpr OfRect<&RectTransform::Pivot, &RectTransform::SetPivot> Pivot{};

  static constexpr struct AnchorMinOfRect {
    static Vec2 Get(auto& target) { return RectOf(target).AnchorMin(); }
    static void Set(auto& target, Vec2 value) {
      // Both corners are set in one call, so the other is passed back as it is now. This lets
      // AnchorMin and AnchorMax be tweened side by side.
      RectOf(target).SetAnchors(value, RectOf(target).AnchorMax());
    }
  } AnchorMin{};
  static constexpr struct AnchorMaxOfRect {
    static Vec2 Get(auto& target) { return RectOf(target).AnchorMax(); }
    static void Set(auto& target, Vec2 value) {
      RectOf(target).SetAnchors(RectOf(target).AnchorMin(), value);
    }
  } AnchorMax{};

  struct ScaleOfRect {
    using Argument = ScaleValue;
    static Vec3 Get(auto& target) { return RectOf(target).LocalScale(); }
    static void Set(auto& target, Vec3 value) { RectOf(target).SetScale(value); }
  };
  static constexpr ScaleOfRect Scale{};
  static constexpr Axis<ScaleOfRect, &Vec3::x> ScaleX{};
  static constexpr Axis<ScaleOfRect, &Vec3::y> ScaleY{};

  // Through every degree between the angles as they are: 350 to 10 turns back by 340.
  struct TurnOfRect {
    using Argument = TurnValue;
    // The angles are worked out from the rotation, so they may differ by whole turns from those
    // that were last set.
    static Vec3 Get(auto& target) { return RectOf(target).LocalRotation().Angles(); }
    static void Set(auto& target, Vec3 value) { RectOf(target).SetRotation(::Rotation::Angles(value)); }
  };
  static constexpr TurnOfRect RotationLongWay{};
  // By the shortest way: 350 to 10 turns on by 20.
  static constexpr struct ShortTurnOfRect : TurnOfRect {
    static Vec3 Destination(Vec3 from, Vec3 to) {
      // The remainder lies within -180 to 180, so the result may leave the usual range: 350 to 10
      // gives 370, and 0 to 270 gives -90. From 0 to 360 gives 0, no turn at all; a full turn
      // needs RotationLongWay.
      const auto near = [](float start, float end) { return start + std::remainder(end - start, 360.0f); };
      return {near(from.x, to.x), near(from.y, to.y), near(from.z, to.z)};
    }
  } Rotation{};

  // Of whatever component has such a member.
  static constexpr struct OfColor {
    static ::Color Get(auto& target) { return target.color; }
    // Writes alpha too. Where Opacity falls back to color.a, tweens of both at once write the same
    // number.
    static void Set(auto& target, const ::Color& value) { target.color = value; }
  } Color{};
  static constexpr struct OfOpacity {
    static float& Of(auto& target) {
      // A member named opacity comes first, and the colour's alpha is used only without one. Get
      // and Set share this choice through the reference.
      if constexpr (requires { target.opacity; }) {
        return target.opacity;
      } else {
        return target.color.a;
      }
    }
    static float Get(auto& target) { return Of(target); }
    static void Set(auto& target, float value) { Of(target) = value; }
  } Opacity{};
  static constexpr struct OfFill {
    static float& Of(auto& target) {
      // As with opacity: fillAmount if the target has it, otherwise fill.
      if constexpr (requires { target.fillAmount; }) {
        return target.fillAmount;
      } else {
        return target.fill;
      }
    }
    static float Get(auto& target) { return Of(target); }
    static void Set(auto& target, float value) { Of(target) = value; }
  } Fill{};
  static constexpr struct OfVolume {
    static float Get(auto& target) {
      // No shared reference here, because the fallback is a pair of methods. Get and Set must
      // therefore test for the same member, or they would read one thing and write another.
      if constexpr (requires { target.volume; }) {
        return target.volume;
      } else {
        return target.Volume();
      }
    }
    static void Set(auto& target, float value) {
      if constexpr (requires { target.volume; }) {
        target.volume = value;
      } else {
        target.SetVolume(value);
      }
    }
  } Volume{};
};
