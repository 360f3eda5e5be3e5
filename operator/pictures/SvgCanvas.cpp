#include "operator/pictures/SvgCanvas.h"

namespace {

std::string StopTag(const Stop& stop) {
  return fmt::format(R"(<stop offset="{:.0f}%" stop-color="{}" stop-opacity="{:.2f}"/>)", stop.place,
                     stop.colour.Hex(), stop.opacity);
}

std::string Opacity(double opacity) {
  return opacity >= 1 ? "" : fmt::format(R"( opacity="{:.2f}")", opacity);
}

}  // namespace

std::string SvgCanvas::AddGradient(const char* element, const char* vector, const std::vector<Stop>& stops) {
  const std::string id = fmt::format("g{}", ++gradientCount);
  gradients += fmt::format(R"(<{} id="{}" {}>)", element, id, vector);
  for (const Stop& stop : stops) gradients += StopTag(stop);
  gradients += fmt::format("</{}>\n", element);
  return "url(#" + id + ")";
}

std::string SvgCanvas::Downwards(const std::vector<Stop>& stops) {
  return AddGradient("linearGradient", R"(x1="0%" y1="0%" x2="0%" y2="100%")", stops);
}

std::string SvgCanvas::Outwards(const std::vector<Stop>& stops) {
  return AddGradient("radialGradient", R"(cx="50%" cy="50%" r="50%" fx="50%" fy="50%")", stops);
}

void SvgCanvas::Rectangle(double x, double y, double w, double h, const std::string& fill, double opacity,
                          double corner) {
  shapes +=
      fmt::format(R"(<rect x="{:.1f}" y="{:.1f}" width="{:.1f}" height="{:.1f}" rx="{:.1f}" fill="{}"{}/>)",
                  x, y, w, h, corner, fill, Opacity(opacity));
}

void SvgCanvas::Circle(double x, double y, double radius, const std::string& fill, double opacity) {
  shapes += fmt::format(R"(<circle cx="{:.1f}" cy="{:.1f}" r="{:.1f}" fill="{}"{}/>)", x, y, radius, fill,
                        Opacity(opacity));
}

void SvgCanvas::Ring(double x, double y, double radius, const std::string& colour, double thickness,
                     double opacity) {
  shapes += fmt::format(
      R"(<circle cx="{:.1f}" cy="{:.1f}" r="{:.1f}" fill="none" stroke="{}" stroke-width="{:.1f}"{}/>)", x, y,
      radius, colour, thickness, Opacity(opacity));
}

void SvgCanvas::Path(const std::string& path, const std::string& fill, double opacity) {
  shapes += fmt::format(R"(<path d="{}" fill="{}"{}/>)", path, fill, Opacity(opacity));
}

void SvgCanvas::Line(const std::string& path, const std::string& colour, double thickness, double opacity) {
  shapes += fmt::format(
      R"(<path d="{}" fill="none" stroke="{}" stroke-width="{:.1f}" stroke-linecap="round" stroke-linejoin="round"{}/>)",
      path, colour, thickness, Opacity(opacity));
}

void SvgCanvas::Group(const std::string& transform, const std::string& elements, double opacity) {
  shapes += fmt::format(R"(<g transform="{}"{}>{}</g>)", transform, Opacity(opacity), elements);
}

std::string SvgCanvas::Finish(double scale) const {
  return fmt::format(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="{:.0f}" height="{:.0f}" viewBox="0 0 {:.0f} {:.0f}"><defs>{}</defs>{}</svg>)",
      width * scale, height * scale, width, height, gradients, shapes);
}
