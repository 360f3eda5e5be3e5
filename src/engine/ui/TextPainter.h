#pragma once
#include <array>

#include "engine/ui/Graphic.h"
#include "engine/ui/TextLayout.h"

class Sprites;

// Turns a layout into quads, a command for each atlas, and keeps them until something changes.
class TextPainter {
 public:
  struct Source {
    const TextMarkup& markup;
    const TextLayout& layout;
    const std::string& font;
    const TextLook& look;
    Color color;
    float pixels;       // for one unit of the canvas
    int maxCharacters;  // -1 for all
    Sprites& sprites;
  };

  void Record(const Source& source);
  // `origin` is the top left of the layout's box.
  void Draw(const DrawContext& context, Vec2 origin) const;

 private:
  enum Layer { Shadow, Outline, Letters, Pictures, LayerCount };
  struct Batch {
    TexturePtr texture;
    std::vector<Quad> quads;
  };
  void RecordRun(const Source& source, const TextLayout::Line& line, size_t first, size_t end);
  void Add(Layer layer, const TexturePtr& texture, const Quad& quad);

  std::array<std::vector<Batch>, LayerCount> layers;
  float pixels = 1;
};
