#pragma once
#include "engine/draw/Geometry.h"

// A rotation in space. Angles are in degrees, counter-clockwise as seen by the player.
struct Rotation {
  float x = 0, y = 0, z = 0, w = 1;

  static Rotation Around(Vec3 axis, float degrees);
  static Rotation Angles(Vec3 degrees);  // about z, then x, then y
  static Rotation Angle(float degrees) { return Around({0, 0, 1}, degrees); }
  static Rotation Blend(const Rotation& from, Rotation to, float part);  // by the shortest way

  Vec3 Angles() const;  // each in [0, 360)
  Rotation Inverse() const { return {-x, -y, -z, w}; }
  bool IsIdentity() const { return x == 0 && y == 0 && z == 0; }
  Rotation operator*(const Rotation& other) const;
  Vec3 operator*(Vec3 point) const;
  bool operator==(const Rotation&) const = default;
};

// Scale and rotation of three axes and a place: how an object's own space lies in another.
struct Placement {
  Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, place{};

  static Placement Of(Vec3 place, const Rotation& rotation, Vec3 scale);
  Vec3 Point(Vec3 local) const;
  Vec3 Direction(Vec3 local) const;
  Vec3 InversePoint(Vec3 point) const;
  Placement operator*(const Placement& inner) const;
};
