#pragma once
#include <array>
#include <cmath>

struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
  constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
  constexpr Vec2 operator*(Vec2 other) const { return {x * other.x, y * other.y}; }
  constexpr Vec2 operator*(float scale) const { return {x * scale, y * scale}; }
  constexpr Vec2 operator/(float scale) const { return {x / scale, y / scale}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
  constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
  constexpr bool operator==(const Vec2&) const = default;
  float Length() const { return std::hypot(x, y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vec3(Vec2 flat, float z = 0) : x(flat.x), y(flat.y), z(z) {}
  constexpr Vec3 operator+(const Vec3& other) const { return {x + other.x, y + other.y, z + other.z}; }
  constexpr Vec3 operator-(const Vec3& other) const { return {x - other.x, y - other.y, z - other.z}; }
  constexpr Vec3 operator*(float scale) const { return {x * scale, y * scale, z * scale}; }
  constexpr bool operator==(const Vec3&) const = default;
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
  constexpr Vec2 Flat() const { return {x, y}; }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr float Right() const { return x + width; }
  constexpr float Bottom() const { return y + height; }
  constexpr Vec2 Position() const { return {x, y}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Empty() const { return !(width > 0 && height > 0); }
  constexpr bool Contains(Vec2 point) const {
    return point.x >= x && point.y >= y && point.x < Right() && point.y < Bottom();
  }
  constexpr bool Overlaps(const Rect& other) const {
    return x < other.Right() && other.x < Right() && y < other.Bottom() && other.y < Bottom();
  }
  constexpr Rect Grown(float margin) const {
    return {x - margin, y - margin, width + 2 * margin, height + 2 * margin};
  }
  constexpr Rect Moved(Vec2 offset) const { return {x + offset.x, y + offset.y, width, height}; }
  Rect Intersection(const Rect& other) const;
  constexpr bool operator==(const Rect&) const = default;
};

// Maps points of a plane to the screen: x' = (m[0] x + m[1] y + m[2]) / w, and so on. The last row stays
// (0, 0, 1) for all that only moves, turns, scales and shears; cards that flip use it for perspective.
struct Matrix {
  std::array<float, 9> m{1, 0, 0, 0, 1, 0, 0, 0, 1};

  static Matrix Move(Vec2 offset);
  static Matrix Scale(Vec2 factors);
  static Matrix Turn(float radians);  // positive turns clockwise on a screen whose y runs down

  // Takes the corners of `from` to four points: top left, top right, bottom right, bottom left.
  static Matrix ToCorners(const Rect& from, const std::array<Vec2, 4>& corners);

  Matrix operator*(const Matrix& inner) const;  // applies `inner` first
  Vec2 operator*(Vec2 point) const;
  float Depth(Vec2 point) const { return m[6] * point.x + m[7] * point.y + m[8]; }

  Matrix Inverse() const;  // all zeros when the plane is seen edge-on
  float Determinant() const;
  bool IsAffine() const { return m[6] == 0 && m[7] == 0 && m[8] == 1; }
  bool IsUpright() const { return IsAffine() && m[1] == 0 && m[3] == 0; }
  bool operator==(const Matrix&) const = default;

  // The box round the mapped rectangle.
  Rect Bounds(const Rect& rect) const;
};
