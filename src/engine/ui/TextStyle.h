#pragma once
#include <optional>
#include <string>

#include "engine/ui/TextGradient.h"
#include "engine/ui/TextMarkup.h"

enum class TextPlacement { Top, Middle, Bottom };

// What becomes of a text that is larger than its rectangle.
enum class TextOverflow { Visible, Ellipsis, Clip };

// All that decides where the letters go.
struct TextStyle {
  std::string font;
  float size = 36;
  bool autoSize = false;  // then `size` is the largest, and the letters are as large as fits
  float minimumSize = 12;
  TextAlignment alignment = TextAlignment::Center;
  TextPlacement placement = TextPlacement::Middle;
  bool wrap = true;
  TextOverflow overflow = TextOverflow::Visible;
  float lineSpacing = 1;       // of the font's own
  float characterSpacing = 0;  // added after each character, in hundredths of the size

  bool operator==(const TextStyle&) const = default;
};

// All that decides how the letters look.
struct TextLook {
  std::optional<TextGradient> gradient;
  float outlineWidth = 0;
  Color outlineColor = Color::Black();
  Color shadowColor = Color::Clear();
  Vec2 shadowOffset{0, -3};  // y up
  float shadowSoftness = 4;

  bool operator==(const TextLook&) const = default;
};
