#include "operator/pictures/Canvas.h"

#include <algorithm>

#include "engine/data/Unicode.h"

namespace {

struct Letter {
  char name;
  const char* strokes;  // on a grid 4 wide and 6 high
};

constexpr Letter letters[] = {
    {'A', "M0 6L2 0L4 6M0.8 3.8L3.2 3.8"},
    {'B', "M0 0L0 6L2.4 6C4.6 6 4.6 2.9 2.4 2.9L0 2.9M0 0L2.2 0C4 0 4 2.9 2.2 2.9"},
    {'C', "M4 1.2C2.8 -0.8 0 -0.2 0 3C0 6.2 2.8 6.8 4 4.8"},
    {'D', "M0 0L0 6L1.6 6C4.8 6 4.8 0 1.6 0Z"},
    {'E', "M3.8 0L0 0L0 6L3.8 6M0 2.9L3 2.9"},
    {'F', "M3.8 0L0 0L0 6M0 2.9L3 2.9"},
    {'G', "M4 1.2C2.8 -0.8 0 -0.2 0 3C0 6.4 3.4 6.6 4 4.6L4 3.3L2.4 3.3"},
    {'H', "M0 0L0 6M4 0L4 6M0 2.9L4 2.9"},
    {'I', "M2 0L2 6"},
    {'J', "M3.6 0L3.6 4C3.6 6.6 0.4 6.6 0.2 4.4"},
    {'K', "M0 0L0 6M3.8 0L0 3.4M1.2 2.4L4 6"},
    {'L', "M0 0L0 6L3.6 6"},
    {'M', "M0 6L0.2 0L2 4L3.8 0L4 6"},
    {'N', "M0 6L0 0L4 6L4 0"},
    {'O', "M2 0C-0.7 0 -0.7 6 2 6C4.7 6 4.7 0 2 0Z"},
    {'P', "M0 6L0 0L2.3 0C4.6 0 4.6 3.3 2.3 3.3L0 3.3"},
    {'Q', "M2 0C-0.7 0 -0.7 6 2 6C4.7 6 4.7 0 2 0ZM2.5 4.4L4.1 6.4"},
    {'R', "M0 6L0 0L2.3 0C4.5 0 4.5 3.1 2.3 3.1L0 3.1M2.2 3.1L4 6"},
    {'S', "M3.8 1C3 -0.6 0.2 -0.3 0.3 1.5C0.4 3.4 3.8 2.6 3.9 4.5C4 6.4 0.8 6.6 0 4.9"},
    {'T', "M0 0L4 0M2 0L2 6"},
    {'U', "M0 0L0 3.8C0 6.7 4 6.7 4 3.8L4 0"},
    {'V', "M0 0L2 6L4 0"},
    {'W', "M0 0L0.9 6L2 2L3.1 6L4 0"},
    {'X', "M0 0L4 6M4 0L0 6"},
    {'Y', "M0 0L2 3L4 0M2 3L2 6"},
    {'Z', "M0 0L4 0L0 6L4 6"},
    {'0', "M2 0C-0.5 0 -0.5 6 2 6C4.5 6 4.5 0 2 0Z"},
    {'1', "M0.8 1.2L2.2 0L2.2 6"},
    {'2', "M0.2 1.4C0.4 -0.5 3.8 -0.5 3.8 1.6C3.8 3 1.6 4 0 6L4 6"},
    {'3',
     "M0.3 0.9C1.2 -0.6 3.8 -0.1 3.6 1.5C3.5 2.6 2.5 2.9 1.6 2.9C2.7 2.9 3.9 3.3 3.9 4.5C3.9 6.5 0.8 6.6 0 "
     "5"},
    {'4', "M3 6L3 0L0 4.2L4 4.2"},
    {'5', "M3.7 0L0.6 0L0.4 2.6C2 1.9 4 2.4 3.9 4.2C3.8 6.4 0.8 6.5 0 5"},
    {'6', "M3.4 0.4C1.2 0.2 0 2.4 0 4.2C0 6.6 4 6.6 4 4.2C4 2 0.8 2 0 4"},
    {'7', "M0 0L4 0L1.4 6"},
    {'8', "M2 2.8C0 2.8 -0.1 0 2 0C4.1 0 4 2.8 2 2.8C-0.5 2.8 -0.6 6 2 6C4.6 6 4.5 2.8 2 2.8Z"},
    {'9', "M0.6 5.6C2.8 5.8 4 3.6 4 1.8C4 -0.6 0 -0.6 0 1.8C0 4 3.2 4 4 2"},
    {'-', "M0.8 3.2L3.2 3.2"},
};
constexpr double advance = 5.6;

std::string StopTag(const Stop& stop) {
  return fmt::format(R"(<stop offset="{:.0f}%" stop-color="{}" stop-opacity="{:.2f}"/>)", stop.place,
                     stop.colour.Hex(), stop.opacity);
}

std::string Opacity(double opacity) {
  return opacity >= 1 ? "" : fmt::format(R"( opacity="{:.2f}")", opacity);
}

}  // namespace

std::string Canvas::AddGradient(const char* element, const char* vector, const std::vector<Stop>& stops) {
  const std::string id = fmt::format("g{}", ++gradientCount);
  gradients += fmt::format(R"(<{} id="{}" {}>)", element, id, vector);
  for (const Stop& stop : stops) gradients += StopTag(stop);
  gradients += fmt::format("</{}>\n", element);
  return "url(#" + id + ")";
}

std::string Canvas::Downwards(const std::vector<Stop>& stops) {
  return AddGradient("linearGradient", R"(x1="0%" y1="0%" x2="0%" y2="100%")", stops);
}

std::string Canvas::Outwards(const std::vector<Stop>& stops) {
  return AddGradient("radialGradient", R"(cx="50%" cy="50%" r="50%" fx="50%" fy="50%")", stops);
}

void Canvas::Rectangle(double x, double y, double w, double h, const std::string& fill, double opacity,
                       double corner) {
  shapes +=
      fmt::format(R"(<rect x="{:.1f}" y="{:.1f}" width="{:.1f}" height="{:.1f}" rx="{:.1f}" fill="{}"{}/>)",
                  x, y, w, h, corner, fill, Opacity(opacity));
}

void Canvas::Circle(double x, double y, double radius, const std::string& fill, double opacity) {
  shapes += fmt::format(R"(<circle cx="{:.1f}" cy="{:.1f}" r="{:.1f}" fill="{}"{}/>)", x, y, radius, fill,
                        Opacity(opacity));
}

void Canvas::Ring(double x, double y, double radius, const std::string& colour, double thickness,
                  double opacity) {
  shapes += fmt::format(
      R"(<circle cx="{:.1f}" cy="{:.1f}" r="{:.1f}" fill="none" stroke="{}" stroke-width="{:.1f}"{}/>)", x, y,
      radius, colour, thickness, Opacity(opacity));
}

void Canvas::Path(const std::string& path, const std::string& fill, double opacity) {
  shapes += fmt::format(R"(<path d="{}" fill="{}"{}/>)", path, fill, Opacity(opacity));
}

void Canvas::Line(const std::string& path, const std::string& colour, double thickness, double opacity) {
  shapes += fmt::format(
      R"(<path d="{}" fill="none" stroke="{}" stroke-width="{:.1f}" stroke-linecap="round" stroke-linejoin="round"{}/>)",
      path, colour, thickness, Opacity(opacity));
}

void Canvas::Group(const std::string& transform, const std::string& elements, double opacity) {
  shapes += fmt::format(R"(<g transform="{}"{}>{}</g>)", transform, Opacity(opacity), elements);
}

void Canvas::Label(std::string_view text, double x, double y, double letterHeight, double widest,
                   const std::string& colour, double opacity) {
  const std::string plain = ToUpper(RemoveAccents(text));
  const double natural = letterHeight / 6 * (advance * static_cast<double>(plain.size()) - 1.6);
  const double scale = letterHeight / 6 * std::min(1.0, widest / std::max(natural, 1.0));
  double left = x / scale - (advance * static_cast<double>(plain.size()) - 1.6) / 2;
  std::string strokes;
  for (const char c : plain) {
    const auto letter =
        std::find_if(std::begin(letters), std::end(letters), [c](const Letter& l) { return l.name == c; });
    if (letter != std::end(letters))
      strokes +=
          fmt::format(R"svg(<path transform="translate({:.2f} 0)" d="{}"/>)svg", left, letter->strokes);
    left += advance;
  }
  Group(
      fmt::format("translate(0 {:.1f}) scale({:.3f})", y - 6 * scale, scale),
      fmt::format(
          R"(<g fill="none" stroke="{}" stroke-width="0.95" stroke-linecap="round" stroke-linejoin="round">{}</g>)",
          colour, strokes),
      opacity);
}

std::string Canvas::Finish(double scale) const {
  return fmt::format(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="{:.0f}" height="{:.0f}" viewBox="0 0 {:.0f} {:.0f}"><defs>{}</defs>{}</svg>)",
      width * scale, height * scale, width, height, gradients, shapes);
}
