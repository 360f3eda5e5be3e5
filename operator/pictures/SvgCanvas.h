#pragma once
#include <fmt/format.h>

#include <string>
#include <vector>

#include "operator/pictures/Colour.h"

struct Stop {
  double place;  // percent
  Colour colour;
  double opacity = 1;
};

// Writes an SVG picture out of what every simple renderer can draw.
class SvgCanvas {
 public:
  SvgCanvas(double width, double height) : width(width), height(height) {}
  const double width, height;

  // Return a fill: "url(#g1)".
  std::string Downwards(const std::vector<Stop>& stops);
  std::string Outwards(const std::vector<Stop>& stops);

  void Rectangle(double x, double y, double w, double h, const std::string& fill, double opacity = 1,
                 double corner = 0);
  void Circle(double x, double y, double radius, const std::string& fill, double opacity = 1);
  void Ring(double x, double y, double radius, const std::string& colour, double thickness,
            double opacity = 1);
  void Path(const std::string& path, const std::string& fill, double opacity = 1);
  void Line(const std::string& path, const std::string& colour, double thickness, double opacity = 1);
  // Ready-made elements, moved, turned and scaled as `transform` says.
  void Group(const std::string& transform, const std::string& elements, double opacity = 1);

  // At a scale of 0.5 the picture is half as wide and high.
  std::string Finish(double scale) const;

 private:
  std::string gradients, shapes;
  int gradientCount = 0;

  std::string AddGradient(const char* element, const char* vector, const std::vector<Stop>& stops);
};
