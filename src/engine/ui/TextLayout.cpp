#include "engine/ui/TextLayout.h"

#include <unicode/uchar.h>

#include "engine/ui/Sprites.h"
#include "engine/ui/TextDirection.h"
#include "engine/ui/TextFonts.h"

namespace {

// Widths grow with the size exactly, so they are measured once and lines are broken in units of the size.
constexpr float MeasuredAt = 32;
constexpr float Tolerance = 0.001f;
constexpr char32_t Dots = 0x2026;

bool EndsWord(char32_t code) { return code == U' ' || code == U'\t'; }

bool IsDigit(char32_t code) { return code >= U'0' && code <= U'9'; }

bool Ignorable(char32_t code) {
  return u_hasBinaryProperty(static_cast<UChar32>(code), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

class Arranger {
 public:
  Arranger(TextLayout& layout, const TextMarkup& markup, const TextStyle& style, Vec2 box, Sprites& sprites)
      : layout(layout), markup(markup), style(style), box(box), sprites(sprites) {}

  void Run() {
    regular = TextFonts::Open(style.font, false, MeasuredAt);
    bold = TextFonts::Open(style.font, true, MeasuredAt);
    if (!regular || !bold) return;
    Measure();
    if (style.autoSize) {
      ChooseSize();
    } else {
      Break(style.size);
    }
    if (style.overflow == TextOverflow::Ellipsis) Shorten();
    Place();
  }

 private:
  FontFace& FaceOf(const TextCharacter& character) const {
    return markup.RunOf(character).bold ? *bold : *regular;
  }

  float Advance(const TextCharacter& character) const {
    const float scale = markup.RunOf(character).scale;
    if (character.sprite >= 0) {
      const Vec2 size = sprites.Find(markup.sprites[character.sprite])->size;
      return size.x / size.y * scale;
    }
    return (FaceOf(character).Advance(character.code) / MeasuredAt + style.characterSpacing / 100) * scale;
  }

  void Measure() {
    layout.characters.reserve(markup.characters.size() + 1);
    std::u32string codes;
    for (const TextCharacter& character : markup.characters) codes += character.code;
    mixesDirections = TextDirection::HasRightToLeft(codes);
    if (mixesDirections) codes = TextDirection::Join(codes);
    for (TextCharacter character : markup.characters) {
      character.code = codes[layout.characters.size()];
      TextLayout::Character measured{character};
      measured.blank = EndsWord(character.code) || character.code == U'\n' || Ignorable(character.code);
      if (character.code == U'\t') measured.code = U' ';
      if (!measured.blank || EndsWord(character.code)) measured.advance = Advance(measured);
      if (!layout.characters.empty()) {
        TextLayout::Character& before = layout.characters.back();
        if (before.run == character.run && !before.blank && !measured.blank) {
          before.advance += FaceOf(character).Kerning(before.code, character.code) / MeasuredAt *
                            markup.RunOf(character).scale;
        }
      }
      layout.characters.push_back(measured);
    }
  }

  void ChooseSize() {
    Break(style.size);
    if (Fits()) return;
    int fits = static_cast<int>(style.minimumSize), tooLarge = static_cast<int>(std::ceil(style.size));
    while (tooLarge - fits > 1) {
      const int size = (fits + tooLarge) / 2;
      Break(static_cast<float>(size));
      (Fits() ? fits : tooLarge) = size;
    }
    Break(static_cast<float>(fits));
  }

  bool Fits() const {
    if (brokeWord || Height(layout.lines.size()) * layout.size > box.y + Tolerance) return false;
    return std::all_of(layout.lines.begin(), layout.lines.end(),
                       [&](auto& line) { return line.width * layout.size <= box.x + Tolerance; });
  }

  void Break(float size) {
    layout.size = std::max(size, 1.0f);
    layout.lines.clear();
    brokeWord = false;
    const float width = style.wrap ? (box.x + Tolerance) / layout.size : TextLayout::Unlimited;
    const auto& characters = layout.characters;
    size_t first = 0, wordEnd = 0;
    float x = 0;
    for (size_t i = 0; i < characters.size(); ++i) {
      const TextLayout::Character& character = characters[i];
      if (character.code == U'\n') {
        EndParagraph(first, i + 1);
        first = wordEnd = i + 1;
        x = 0;
        continue;
      }
      if (!character.blank && x + character.advance > width && i > first) {
        if (wordEnd == first) {
          wordEnd = i;
          brokeWord = true;
        }
        EndLine(first, wordEnd);
        first = i = wordEnd;
        x = 0;
      }
      x += characters[i].advance;
      const bool hyphen = characters[i].code == U'-' && i > first && !characters[i - 1].blank;
      if ((EndsWord(characters[i].code) && PartsWords(i)) || hyphen) wordEnd = i + 1;
    }
    EndParagraph(first, characters.size());
  }

  // Not a space within a number, nor one that French sets beside a sign: "1 000 !"
  bool PartsWords(size_t blank) const {
    const auto& characters = layout.characters;
    if (!characters[blank].blank) return false;
    if (blank == 0 || blank + 1 == characters.size()) return true;
    const char32_t before = characters[blank - 1].code, after = characters[blank + 1].code;
    constexpr std::u32string_view signs = U"»!?:;%";
    return before != U'«' && signs.find(after) == signs.npos && !(IsDigit(before) && IsDigit(after));
  }

  // A single word looks lost below a centred text, so the word before it comes along, unless that leaves a
  // single word above.
  void EndParagraph(size_t first, size_t end) {
    const auto& characters = layout.characters;
    const auto startOfWord = [&](size_t from, size_t place) {  // that ends before `place`
      while (place > from && characters[place - 1].blank) --place;
      while (place > from && !PartsWords(place - 1)) --place;
      return place;
    };
    const bool alone =
        style.alignment == TextAlignment::Center && end > first && startOfWord(first, end) == first;
    if (alone && !layout.lines.empty() && layout.lines.back().end == first && !brokeWord &&
        characters[first - 1].code != U'\n') {
      const size_t before = layout.lines.back().first, word = startOfWord(before, first);
      if (startOfWord(before, word) > before && WidthOf(word, end) * layout.size <= box.x) {
        layout.lines.pop_back();
        EndLine(before, word);
        first = word;
      }
    }
    EndLine(first, end);
  }

  float WidthOf(size_t first, size_t end) const {
    while (end > first && layout.characters[end - 1].blank) --end;
    float width = 0;
    for (size_t i = first; i < end; ++i) width += layout.characters[i].advance;
    return width;
  }

  void EndLine(size_t first, size_t end) {
    TextLayout::Line line{.first = first, .end = end, .width = WidthOf(first, end)};
    const auto include = [&](const FontFace& face, float scale) {
      const float part = scale / MeasuredAt;
      line.ascent = std::max(line.ascent, face.Ascent() * part);
      line.descent = std::max(line.descent, face.Descent() * part);
      line.leading = std::max(line.leading, face.LineHeight() * part * style.lineSpacing);
    };
    for (size_t i = first; i < end; ++i) {
      const TextCharacter& character = layout.characters[i];
      if (i == first || character.run != layout.characters[i - 1].run) {
        include(FaceOf(character), markup.RunOf(character).scale);
      }
    }
    if (first == end) include(*regular, 1);
    layout.lines.push_back(line);
  }

  // Of the first lines, in units of the size.
  float Height(size_t count) const {
    float height = layout.lines[0].ascent + layout.lines[count - 1].descent;
    for (size_t i = 1; i < count; ++i) height += layout.lines[i].leading;
    return height;
  }

  void Shorten() {
    if (layout.characters.empty()) return;
    const Vec2 room = (box + Vec2{Tolerance, Tolerance}) / layout.size;
    size_t count = layout.lines.size();
    while (count > 1 && Height(count) > room.y) --count;
    const TextLayout::Line last = layout.lines[count - 1];
    if (count == layout.lines.size() && last.width <= room.x) return;

    auto& characters = layout.characters;
    TextLayout::Character dots{{Dots, characters[last.first].run}};
    dots.advance = Advance(dots);
    size_t end = last.end;
    while (end > last.first &&
           (characters[end - 1].blank || WidthOf(last.first, end) + dots.advance > room.x)) {
      --end;
    }
    if (end > last.first) dots.run = characters[end - 1].run;
    characters.resize(end);
    characters.push_back(dots);
    layout.lines.resize(count - 1);
    EndLine(last.first, characters.size());
  }

  void Place() {
    const float size = layout.size;
    for (auto& line : layout.lines) layout.extent.x = std::max(layout.extent.x, line.width * size);
    layout.extent.y = Height(layout.lines.size()) * size;
    const float room = box.x < TextLayout::Unlimited ? box.x : layout.extent.x;
    const float spare = box.y < TextLayout::Unlimited ? box.y - layout.extent.y : 0;

    float baseline = style.placement == TextPlacement::Top      ? 0
                     : style.placement == TextPlacement::Middle ? spare / 2
                                                                : spare;
    for (auto& line : layout.lines) {
      baseline += (&line == &layout.lines[0] ? line.ascent : line.leading) * size;
      line.baseline = baseline;
      line.width *= size;
      line.ascent *= size;
      line.descent *= size;
      line.leading *= size;
      line.x = Indent(line, room - line.width);
      float x = line.x;
      const auto place = [&](TextLayout::Character& character) {
        character.x = x;
        character.advance *= size;
        x += character.advance;
      };
      if (mixesDirections) {
        PlaceBothWays(line, place);
      } else {
        for (size_t i = line.first; i < line.end; ++i) place(layout.characters[i]);
      }
    }
  }

  template <class Next>
  void PlaceBothWays(const TextLayout::Line& line, const Next& place) {
    std::u32string codes;
    for (size_t i = line.first; i < line.end; ++i) codes += layout.characters[i].code;
    for (const auto& [index, reversed] : TextDirection::FromLeftToRight(codes)) {
      TextLayout::Character& character = layout.characters[line.first + index];
      if (reversed)
        character.code = static_cast<char32_t>(u_charMirror(static_cast<UChar32>(character.code)));
      place(character);
    }
  }

  float Indent(const TextLayout::Line& line, float spare) const {
    TextAlignment alignment = style.alignment;
    if (line.first < line.end) {
      alignment = markup.RunOf(layout.characters[line.first]).alignment.value_or(alignment);
    }
    return alignment == TextAlignment::Left ? 0 : alignment == TextAlignment::Center ? spare / 2 : spare;
  }

  TextLayout& layout;
  const TextMarkup& markup;
  const TextStyle& style;
  Vec2 box;
  Sprites& sprites;
  FontFacePtr regular, bold;
  bool brokeWord = false, mixesDirections = false;
};

}  // namespace

TextLayout TextLayout::Make(const TextMarkup& markup, const TextStyle& style, Vec2 box, Sprites& sprites) {
  TextLayout layout;
  Arranger(layout, markup, style, box, sprites).Run();
  return layout;
}

const TextLayout::Line& TextLayout::LineOf(size_t character) const {
  size_t line = lines.size() - 1;
  while (line > 0 && lines[line].first > character) --line;
  return lines[line];
}

int TextLayout::CharacterAt(Vec2 place) const {
  for (auto& line : lines) {
    if (place.y < line.baseline - line.ascent || place.y >= line.baseline + line.descent) continue;
    for (size_t i = line.first; i < line.end; ++i) {
      const Character& character = characters[i];
      if (place.x >= character.x && place.x < character.x + character.advance) return static_cast<int>(i);
    }
  }
  return -1;
}

Rect TextLayout::Caret(size_t character) const {
  if (lines.empty()) return {};
  const Line& line = LineOf(character);
  const bool behind = character >= line.end && line.end > line.first;
  float x = line.x;
  if (line.first < line.end) {
    const Character& beside = characters[behind ? line.end - 1 : character];
    x = beside.x + (behind != TextDirection::HasRightToLeft({beside.code}) ? beside.advance : 0);
  }
  return {x, line.baseline - line.ascent, 0, line.ascent + line.descent};
}

size_t TextLayout::CaretAt(Vec2 place) const {
  if (lines.empty()) return 0;
  size_t index = 0;
  while (index + 1 < lines.size() && place.y >= lines[index].baseline + lines[index].descent) ++index;
  const Line& line = lines[index];
  for (size_t i = line.first; i < line.end; ++i) {
    if (characters[i].code == U'\n' || place.x < characters[i].x + characters[i].advance / 2) return i;
  }
  return line.end;
}
