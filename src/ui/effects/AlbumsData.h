#pragma once
#include <string>

#include "engine/draw/Color.h"
#include "engine/ui/TextGradient.h"

// The albums' looks, as the theme has them. A code that it doesn't know is white.
struct AlbumsData {
  enum class Album { LOL, Oceans, Paleo, Arts, Science, History, Space };
  enum class Shade { Plain, Deep, Night, Light, Glow, Bright };

  static Color ColourOf(const std::string& albumKey, Shade shade = Shade::Plain);
  static Color GetColourForAlbum(Album album);  // the bright one
  static TextGradient GradientOf(const std::string& albumKey);
  static TextGradient GetGradientForAlbum(const std::string& albumKey);  // of what a card gains: all alike
  static int IndexOf(const std::string& albumKey);  // in the order of Album; -1 for the others
};
