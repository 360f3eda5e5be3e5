#include "engine/draw/Color.h"

#include <stdexcept>

Color Color::Hex(std::string_view text) {
  std::string_view digits = text.starts_with('#') ? text.substr(1) : text;
  uint32_t value = 0;
  for (char c : digits) {
    int digit = c >= '0' && c <= '9'                 ? c - '0'
                : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                     : -1;
    if (digit < 0 || digits.size() > 8) throw std::invalid_argument(fmt::format("no colour: {}", text));
    value = value << 4 | static_cast<uint32_t>(digit);
  }
  auto channel = [&](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
  switch (digits.size()) {
    case 3: {
      auto wide = [&](int shift) { return static_cast<float>(value >> shift & 15) / 15; };
      return {wide(8), wide(4), wide(0), 1};
    }
    case 6:
      return {channel(16), channel(8), channel(0), 1};
    case 8:
      return {channel(24), channel(16), channel(8), channel(0)};
    default:
      throw std::invalid_argument(fmt::format("no colour: {}", text));
  }
}

uint32_t Color::Premultiplied() const {
  float alpha = std::clamp(a, 0.0f, 1.0f);
  auto channel = [&](float value) {
    return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * alpha * 255 + 0.5f);
  };
  return static_cast<uint32_t>(alpha * 255 + 0.5f) << 24 | channel(r) << 16 | channel(g) << 8 | channel(b);
}
