#pragma once
#include <vector>

#include "engine/draw/Geometry.h"
#include "engine/ui/TextStyle.h"

class Sprites;

// The letters of a text put in their places. Lengths are the canvas's units; y runs down from the top of the
// box.
struct TextLayout {
  struct Character : TextCharacter {
    float x = 0, advance = 0;
    bool blank = false;  // takes room at most
  };
  struct Line {
    size_t first = 0, end = 0;                   // characters; the white space that ends a line counts
    float x = 0, width = 0;                      // without that white space
    float ascent = 0, descent = 0, leading = 0;  // leading: from baseline to baseline
    float baseline = 0;
  };

  static constexpr float Unlimited = 1e9f;

  static TextLayout Make(const TextMarkup& markup, const TextStyle& style, Vec2 box, Sprites& sprites);

  std::vector<Character> characters;
  std::vector<Line> lines;  // one at least, unless the font is missing
  Vec2 extent;
  float size = 0;  // of the letters, after auto-sizing

  const Line& LineOf(size_t character) const;
  int CharacterAt(Vec2 place) const;  // -1 beside the letters
  // Where the caret stands that would write before this character; one past the last is behind the text.
  Rect Caret(size_t character) const;
  size_t CaretAt(Vec2 place) const;  // the nearest
};
