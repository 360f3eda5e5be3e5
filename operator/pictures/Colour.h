#pragma once
#include <string>

// Hue in degrees; saturation and lightness from 0 to 1.
struct Colour {
  double hue = 0;
  double saturation = 0;
  double lightness = 0;

  static Colour FromHex(const std::string& hex);
  std::string Hex() const;
  Colour With(double newSaturation, double newLightness) const { return {hue, newSaturation, newLightness}; }
  Colour Turned(double degrees) const { return {hue + degrees, saturation, lightness}; }
};
