#include "engine/core/Rotation.h"

#include <algorithm>
#include <numbers>

namespace {
constexpr float radians = std::numbers::pi_v<float> / 180;

float Positive(float degrees) {
  const float turned = std::fmod(degrees, 360.0f);
  if (std::abs(turned) < 1e-4f) return 0;
  return turned < 0 ? turned + 360 : turned;
}

Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
}  // namespace

Rotation Rotation::Around(Vec3 axis, float degrees) {
  const float half = degrees * radians / 2, part = std::sin(half) / axis.Length();
  return {axis.x * part, axis.y * part, axis.z * part, std::cos(half)};
}

Rotation Rotation::Angles(Vec3 degrees) {
  return Around({0, 1, 0}, degrees.y) * Around({1, 0, 0}, degrees.x) * Around({0, 0, 1}, degrees.z);
}

Vec3 Rotation::Angles() const {
  const float tilt = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
  if (std::abs(tilt) > 0.99999f) {  // looking along the axis: one turn says it all
    return {Positive(std::copysign(90.0f, tilt)), Positive(2 * std::atan2(y, w) / radians), 0};
  }
  return {Positive(std::asin(tilt) / radians),
          Positive(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) / radians),
          Positive(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) / radians)};
}

Rotation Rotation::operator*(const Rotation& o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
          w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Rotation::operator*(Vec3 point) const {
  const Vec3 axis{x, y, z}, twice = Cross(axis, point) * 2;
  return point + twice * w + Cross(axis, twice);
}

Rotation Rotation::Blend(const Rotation& from, Rotation to, float part) {
  float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
  if (cosine < 0) {
    to = {-to.x, -to.y, -to.z, -to.w};
    cosine = -cosine;
  }
  float keep = 1 - part, take = part;
  if (cosine < 0.9995f) {
    const float angle = std::acos(cosine), sine = std::sin(angle);
    keep = std::sin(keep * angle) / sine;
    take = std::sin(take * angle) / sine;
  }
  const Rotation mixed{from.x * keep + to.x * take, from.y * keep + to.y * take, from.z * keep + to.z * take,
                       from.w * keep + to.w * take};
  const float length =
      std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
  return {mixed.x / length, mixed.y / length, mixed.z / length, mixed.w / length};
}

Placement Placement::Of(Vec3 place, const Rotation& rotation, Vec3 scale) {
  if (rotation.IsIdentity()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, place};
  return {rotation * Vec3(scale.x, 0, 0), rotation * Vec3(0, scale.y, 0), rotation * Vec3(0, 0, scale.z),
          place};
}

Vec3 Placement::Direction(Vec3 local) const { return right * local.x + up * local.y + forward * local.z; }

Vec3 Placement::Point(Vec3 local) const { return place + Direction(local); }

Vec3 Placement::InversePoint(Vec3 point) const {
  const Vec3 away = point - place;
  const Vec3 upForward = Cross(up, forward);
  const float volume = Dot(right, upForward);
  if (volume == 0) return {};  // scaled to nothing: no point is better than another
  return {Dot(away, upForward) / volume, Dot(away, Cross(forward, right)) / volume,
          Dot(away, Cross(right, up)) / volume};
}

Placement Placement::operator*(const Placement& inner) const {
  return {Direction(inner.right), Direction(inner.up), Direction(inner.forward), Point(inner.place)};
}
