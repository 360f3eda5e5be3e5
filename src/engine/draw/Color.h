#pragma once
#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

// Straight (not premultiplied) colour; every channel runs from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static constexpr Color White(float alpha = 1) { return {1, 1, 1, alpha}; }
  static constexpr Color Black(float alpha = 1) { return {0, 0, 0, alpha}; }
  static constexpr Color Clear() { return {0, 0, 0, 0}; }

  // "#RGB", "#RRGGBB" or "#RRGGBBAA", the hash may be missing. Throws std::invalid_argument on anything else.
  static Color Hex(std::string_view text);

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr Color operator*(const Color& other) const {
    return {r * other.r, g * other.g, b * other.b, a * other.a};
  }
  constexpr bool operator==(const Color&) const = default;

  // Premultiplied 0xAARRGGBB, as textures and frame buffers hold it.
  uint32_t Premultiplied() const;
};

constexpr float Mix(float from, float to, float amount) { return from + (to - from) * amount; }
constexpr Color Mix(const Color& from, const Color& to, float amount) {
  return {from.r + (to.r - from.r) * amount, from.g + (to.g - from.g) * amount,
          from.b + (to.b - from.b) * amount, from.a + (to.a - from.a) * amount};
}

// Values spread evenly over a way, seen at a part of it from 0 to 1.
template <class T>
T Along(const std::vector<T>& values, float part, const T& otherwise) {
  if (values.empty()) return otherwise;
  const size_t last = values.size() - 1;
  const float place = part * static_cast<float>(last);
  const size_t first = std::min(static_cast<size_t>(place), last);
  return Mix(values[first], values[std::min(first + 1, last)], place - static_cast<float>(first));
}
