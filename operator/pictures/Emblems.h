#pragma once
#include <filesystem>
#include <string>
#include <unordered_map>

#include "operator/pictures/Canvas.h"

// The drawings in emblems/, which are drawn in five marker colours that are exchanged for the picture's own:
// #cc0000 main, #880000 shade, #ff8888 light, #00aa00 accent, #000000 ink. "data-hue" and "data-accent" are
// the natural hues.
class Emblems {
 public:
  explicit Emblems(const std::filesystem::path& folder);

  bool Has(const std::string& name) const { return emblems.contains(name); }
  // `size` is the width and height; `turn` shifts the emblem's natural hue.
  void Draw(Canvas& canvas, const std::string& name, double x, double y, double size, double turn = 0,
            bool outlined = true, double opacity = 1, bool mirrored = false) const;

 private:
  struct Emblem {
    std::string elements;
    double hue = 0, accent = 0;
  };
  std::unordered_map<std::string, Emblem> emblems;
};
