#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/TextPainter.h"
#include "engine/ui/TimedText.h"

class SharedTextSize;

// Words on the screen, with the tags of TextMarkup.
class Text : public Graphic, public LayoutSource {
 public:
  TextLook look;
  int maxVisibleCharacters = -1;  // for texts that appear letter by letter; -1 shows all
  Vec2 scroll;                    // moves the letters within the rectangle (y up)

  const std::string& GetText() const { return text.now; }
  void SetText(std::string value) { SetText(TimedText(std::move(value))); }
  void SetText(TimedText value);
  const TimedText& Timed() const { return text; }
  std::string PlainText() const;  // as the player reads it, without tags
  // Raw texts show their tags as typed: for all that players wrote.
  void SetRaw(bool value);

  const TextStyle& Style() const { return style; }
  void SetStyle(const TextStyle& value);
  void SetFont(const std::string& name);
  void SetSize(float size);  // ends auto-sizing
  void SetGradient(const std::string& preset, float alpha = 1);

  // Of the text on one line (or as many as its breaks make), and of its lines at the present width.
  float PreferredWidth() const;
  float PreferredHeight() const;
  Length Wish(int axis) const override {
    return {.preferred = axis == 0 ? PreferredWidth() : PreferredHeight()};
  }

  int CharacterCount() const { return static_cast<int>(Markup().characters.size()); }
  bool HasGlyph(char32_t character) const;

  // Places are in the object's own space: y up, from the pivot.
  const std::string* LinkAt(Vec2 place) const;  // what its <link> holds; null beside links
  Rect Caret(size_t character) const;
  size_t CaretAt(Vec2 place) const;

  const TextLayout& Layout() const;
  float SizeThatFits() const;  // of the letters, before others of its row are looked at

  void Draw(DrawContext& context) override;
  Rect DrawnArea() const override;
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  struct Painted {
    TextLook look;
    Color color;
    float pixels;
    int maxCharacters;
    bool operator==(const Painted&) const = default;
  };

  const TextMarkup& Markup() const;
  TextLayout LayoutIn(Vec2 box, bool autoSize) const;
  void Changed();
  float PixelsFor(const DrawContext& context);
  Vec2 ToLayout(Vec2 place) const;

  TimedText text{""};
  bool raw = false;
  bool sharesSize = false;
  Ref<SharedTextSize> row;
  TextStyle style;

  mutable std::optional<TextMarkup> markup;
  mutable std::optional<TextLayout> layout;
  mutable Vec2 layoutBox;
  mutable float sizeThatFits = 0;
  mutable std::optional<Painted> painted;
  mutable std::optional<float> preferredWidth;
  mutable std::optional<Vec2> preferredHeight;  // x: the width it was worked out for
  TextPainter painter;
  float pixels = 0, pixelsBefore = 0;
};
