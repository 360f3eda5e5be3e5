#pragma once
#include <string>

#include "engine/draw/Font.h"

// Fonts by the name of their file in assets/fonts.
class TextFonts {
 public:
  // An empty, unknown or damaged one is the theme's value "font". `bold` takes the family's bold file where
  // it has one. Null when there is no such font at all: reported once, and such text stays invisible.
  static FontFacePtr Open(const std::string& name, bool bold, float pixels, float outline = 0,
                          int softness = 0);
};
