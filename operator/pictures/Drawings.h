#pragma once
#include <filesystem>
#include <string>

#include "operator/pictures/SvgCanvas.h"

// The files of drawings/ and scenery/. A drawing is 400 x 400. One marked "data-scene" is a piece of
// landscape that wants to reach from edge to edge; a "data-bust" ends at its bottom, which wants to be
// hidden, and a "wide" one needs room at its sides. Scenery is 650 x 1000: three lights for each album, and
// one for each background of the cosmetics, by its key.
class Drawings {
 public:
  static constexpr int sceneryLights = 3;  // of an album, and of other landscapes where cards stand

  explicit Drawings(std::filesystem::path folder) : folder(std::move(folder)) {}

  bool Exists(const std::string& name) const;  // whatever somebody may ask for
  bool IsScene(const std::string& name) const { return Has(name, "data-scene"); }
  bool IsBust(const std::string& name) const { return Has(name, "data-bust"); }
  bool IsWideBust(const std::string& name) const { return Has(name, "data-bust=\"wide\""); }
  // `size` is the width and height around the centre.
  void Draw(SvgCanvas& canvas, const std::string& name, double x, double y, double size,
            bool mirrored = false, double opacity = 1) const;
  // Covers the whole canvas.
  void DrawScenery(SvgCanvas& canvas, std::string name, bool mirrored = false) const;

 private:
  std::filesystem::path folder;

  bool Has(const std::string& name, const char* mark) const;
  std::string Read(const char* kind, const std::string& name) const;
};
