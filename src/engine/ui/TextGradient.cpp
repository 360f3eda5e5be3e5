#include "engine/ui/TextGradient.h"

#include <sstream>

#include "engine/ui/Theme.h"

TextGradient TextGradient::Parse(const std::string& text) {
  if (!text.starts_with('#')) {
    const std::string& value = Theme::Get().Value(text);
    if (value.starts_with('#')) return Parse(value);
    throw std::runtime_error("'" + text + "' is not a gradient");
  }
  std::istringstream words(text);
  std::vector<Color> colors;
  for (std::string word; words >> word;) colors.push_back(Color::Hex(word));
  if (colors.size() == 2) return Vertical(colors[0], colors[1]);
  if (colors.size() == 4) return {colors[0], colors[1], colors[2], colors[3]};
  throw std::runtime_error("a gradient has two or four colours, not \"" + text + "\"");
}
