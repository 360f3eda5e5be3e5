#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Color.h"

enum class TextAlignment { Left, Center, Right };

// How a run of characters differs from the text around it.
struct TextRun {
  bool bold = false, underlined = false;
  float scale = 1;  // of the text's size
  std::optional<Color> color;
  std::optional<TextAlignment> alignment;
  int link = -1;
};

struct TextCharacter {
  char32_t code;
  uint32_t run;
  int sprite = -1;  // the picture that takes the character's place
};

// A text split into characters and the runs that its tags make: <b>, <u>, <br>, <color=#FFCC00>, <size=60%>,
// <sprite name="power">, <link="address"> and <align="left">. Anything else in angle brackets is shown as
// typed, as all of them are in a raw text.
struct TextMarkup {
  std::vector<TextCharacter> characters;
  std::vector<TextRun> runs;
  std::vector<std::string> links;
  std::vector<std::string> sprites;  // below assets/sprites; a plain name is in Text/

  static TextMarkup Parse(std::string_view text, bool raw = false);
  const TextRun& RunOf(const TextCharacter& character) const { return runs[character.run]; }
};
