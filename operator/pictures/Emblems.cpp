#include "operator/pictures/Emblems.h"

#include <array>
#include <cstdlib>

#include "engine/data/Files.h"

namespace {

constexpr std::array<const char*, 5> markers = {"#cc0000", "#880000", "#ff8888", "#00aa00", "#000000"};
constexpr double drawnSize = 200;

using Colours = std::array<std::string, markers.size()>;

std::string Recoloured(std::string elements, const Colours& colours) {
  for (size_t i = 0; i < markers.size(); ++i) {
    for (size_t at = 0; (at = elements.find(markers[i], at)) != elements.npos; at += colours[i].size())
      elements.replace(at, colours[i].size(), colours[i]);
  }
  return elements;
}

double Attribute(const std::string& text, const std::string& name) {
  return std::atof(text.c_str() + text.find(name + "=\"") + name.size() + 2);
}

Colours ColoursFor(double hue, double accent) {
  return {Colour{hue, 0.72, 0.55}.Hex(), Colour{hue - 12, 0.68, 0.36}.Hex(),
          Colour{hue + 12, 0.85, 0.82}.Hex(), Colour{accent, 0.85, 0.56}.Hex(),
          Colour{hue + 200, 0.45, 0.1}.Hex()};
}

}  // namespace

Emblems::Emblems(const std::filesystem::path& folder) {
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    const std::string text = ReadFile(entry.path());
    const size_t start = text.find('>') + 1;
    emblems[entry.path().stem().string()] = {text.substr(start, text.rfind("</svg>") - start),
                                             Attribute(text, "data-hue"), Attribute(text, "data-accent")};
  }
}

void Emblems::Draw(Canvas& canvas, const std::string& name, double x, double y, double size, double turn,
                   bool outlined, double opacity, bool mirrored) const {
  const Emblem& emblem = emblems.at(name);
  const double scale = size / drawnSize;
  const std::string place =
      fmt::format("translate({:.1f} {:.1f}) scale({:.3f} {:.3f})", x, y, mirrored ? -scale : scale, scale);
  if (outlined) {
    const std::string light = "#fffaf0";
    canvas.Group(place, R"(<g stroke="#fffaf0" stroke-width="11" stroke-linejoin="round">)" +
                            Recoloured(emblem.elements, {light, light, light, light, light}) + "</g>");
  }
  canvas.Group(place, Recoloured(emblem.elements, ColoursFor(emblem.hue + turn, emblem.accent + turn)),
               opacity);
}
