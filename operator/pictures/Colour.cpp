#include "operator/pictures/Colour.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

Colour Colour::FromHex(const std::string& hex) {
  const long bits = std::strtol(hex.c_str() + 1, nullptr, 16);
  const double red = (bits >> 16 & 255) / 255.0, green = (bits >> 8 & 255) / 255.0,
               blue = (bits & 255) / 255.0;
  const double most = std::max({red, green, blue}), least = std::min({red, green, blue}),
               range = most - least;
  Colour colour{0, 0, (most + least) / 2};
  if (range == 0) return colour;
  colour.saturation = range / (1 - std::abs(2 * colour.lightness - 1));
  if (most == red) {
    colour.hue = 60 * std::fmod((green - blue) / range + 6, 6);
  } else if (most == green) {
    colour.hue = 60 * ((blue - red) / range + 2);
  } else {
    colour.hue = 60 * ((red - green) / range + 4);
  }
  return colour;
}

std::string Colour::Hex() const {
  const double angle = std::fmod(std::fmod(hue, 360) + 360, 360);
  const double reach = saturation * std::min(lightness, 1 - lightness);
  const auto part = [&](double offset) {
    const double place = std::fmod(offset + angle / 30, 12);
    const double value = lightness - reach * std::max(-1.0, std::min({place - 3, 9 - place, 1.0}));
    return static_cast<int>(std::lround(255 * std::clamp(value, 0.0, 1.0)));
  };
  return fmt::format("#{:02x}{:02x}{:02x}", part(0), part(8), part(4));
}
