#include "operator/pictures/Drawings.h"

#include <algorithm>

#include "engine/data/Files.h"

namespace {

std::string ElementsOf(const std::string& svg) {
  const size_t begin = svg.find('>') + 1, end = svg.rfind("</svg>");
  return svg.substr(begin, end - begin);
}

}  // namespace

std::string Drawings::Read(const char* kind, const std::string& name) const {
  return ReadFile(folder / kind / (name + ".svg"));
}

bool Drawings::Exists(const std::string& name) const {
  std::error_code tooLong;
  return std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c); }) &&
         std::filesystem::exists(folder / "drawings" / (name + ".svg"), tooLong);
}

bool Drawings::Has(const std::string& name, const char* mark) const {
  const std::string svg = Read("drawings", name);
  return svg.substr(0, svg.find('>')).find(mark) != svg.npos;
}

void Drawings::Draw(SvgCanvas& canvas, const std::string& name, double x, double y, double size,
                    bool mirrored, double opacity) const {
  const double scale = size / 400;
  canvas.Group(fmt::format("translate({:.1f} {:.1f}) scale({:.4f} {:.4f})", x + (mirrored ? size : -size) / 2,
                           y - size / 2, mirrored ? -scale : scale, scale),
               ElementsOf(Read("drawings", name)), opacity);
}

void Drawings::DrawScenery(SvgCanvas& canvas, std::string name, bool mirrored) const {
  constexpr double width = 650, height = 1000;
  std::error_code tooLong;
  if (!std::filesystem::exists(folder / "scenery" / (name + ".svg"), tooLong)) name = "EXP1";
  const double scale = std::max(canvas.width / width, canvas.height / height);
  const double left = (canvas.width + (mirrored ? width : -width) * scale) / 2;
  const double top = (canvas.height - height * scale) / 2;
  canvas.Group(fmt::format("translate({:.1f} {:.1f}) scale({:.4f} {:.4f})", left, top,
                           mirrored ? -scale : scale, scale),
               ElementsOf(Read("scenery", name)));
}
