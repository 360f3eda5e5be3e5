/*
 * Lays out and draws text, working out each step only when it is needed. The words become markup,
 * the markup a layout for the present rectangle, and the layout is recorded by the painter for a
 * given look and pixel size. Changed throws away the first two and the preferred sizes; a new
 * layout in turn makes the recording void. Look, colour and the number of visible letters need no
 * such call, since Draw compares them with what was painted last.
 */
#include "engine/ui/Text.h"

#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Screen.h"
#include "engine/ui/SharedTextSize.h"
#include "engine/ui/Sprites.h"
#include "engine/ui/TextFonts.h"

void Text::Bind(Binder& bind) {
  Graphic::Bind(bind);
  bind.Value("text", text.now).Value("raw", raw);
  bind.Value("font", style.font).Value("fontSize", style.size).Value("wrap", style.wrap);
  bind.Value("sharesSize", sharesSize);
  bind.Value("autoSize", style.autoSize).Value("minFontSize", style.minimumSize);
  bind.Value("lineSpacing", style.lineSpacing).Value("characterSpacing", style.characterSpacing);
  bind.Choice("align", style.alignment, {"left", "center", "right"});
  bind.Choice("valign", style.placement, {"top", "middle", "bottom"});
  bind.Choice("overflow", style.overflow, {"visible", "ellipsis", "clip"});
  bind.Value("outline", look.outlineWidth).Value("outlineColor", look.outlineColor);
  bind.Value("shadow", look.shadowColor).Value("shadowOffset", look.shadowOffset);
  bind.Value("shadowSoftness", look.shadowSoftness);
  std::string gradient;
  bind.Value("gradient", gradient);
  if (!gradient.empty()) look.gradient = TextGradient::Parse(gradient);
  // The binder writes straight into the fields, past the setters that would call this.
  Changed();
}

void Text::Awake() {
  if (!sharesSize) return;
  row = SharedTextSize::For(*this);
  if (row) row->Join(*this);
}

void Text::Changed() {
  markup.reset();
  layout.reset();
  preferredWidth.reset();
  preferredHeight.reset();
  object().MarkLayout();
}

std::string Text::PlainText() const {
  std::u32string characters;
  for (const TextCharacter& character : Markup().characters) characters += character.code;
  return FromCharacters(characters);
}

void Text::SetText(TimedText value) {
  // The whole TimedText is taken over even if the words are the same; only other words cost a new
  // layout.
  std::swap(text, value);
  if (text.now != value.now) Changed();
}

void Text::SetRaw(bool value) {
  if (std::exchange(raw, value) != value) Changed();
}

void Text::SetStyle(const TextStyle& value) {
  if (style == value) return;
  style = value;
  Changed();
}

void Text::SetFont(const std::string& name) {
  TextStyle changed = style;
  changed.font = name;
  SetStyle(changed);
}

void Text::SetSize(float size) {
  TextStyle changed = style;
  changed.size = size;
  changed.autoSize = false;
  SetStyle(changed);
}

void Text::SetGradient(const std::string& preset, float alpha) {
  look.gradient = TextGradient::Parse(preset);
  color.a = alpha;
}

const TextMarkup& Text::Markup() const {
  if (!markup) markup = TextMarkup::Parse(text.now, raw);
  return *markup;
}

TextLayout Text::LayoutIn(Vec2 box, bool autoSize) const {
  TextStyle used = style;
  used.autoSize &= autoSize;
  return TextLayout::Make(Markup(), used, box, world().Get<Sprites>());
}

// Keeps its own result apart from the layout, which Layout may replace by a smaller one. So a text
// that fits at 40 still answers 40 while it is shown at 32 for its row.
float Text::SizeThatFits() const {
  const Vec2 box = object().rect.Size();
  if (!layout || box != layoutBox) {
    layout = LayoutIn(box, true);
    layoutBox = box;
    sizeThatFits = layout->size;
    painted.reset();
  }
  return sizeThatFits;
}

const TextLayout& Text::Layout() const {
  // SizeThatFits must run first: it fills `layout` and `layoutBox`, which are used below.
  const float fits = SizeThatFits(), size = row ? std::min(fits, row->Smallest()) : fits;
  if (size != layout->size) {
    TextStyle used = style;
    // The size is settled by now; fitting it again could give another one than the row's.
    used.autoSize = false;
    used.size = size;
    layout = TextLayout::Make(Markup(), used, layoutBox, world().Get<Sprites>());
    painted.reset();
  }
  return *layout;
}

float Text::PreferredWidth() const {
  if (!preferredWidth) {
    // Rounded up, as a box narrower than the line could make it wrap.
    preferredWidth = std::ceil(LayoutIn({TextLayout::Unlimited, TextLayout::Unlimited}, false).extent.x);
  }
  return *preferredWidth;
}

float Text::PreferredHeight() const {
  const float width = object().rect.Width();
  // The height depends on the width through wrapping, so it is kept together with the width it was
  // worked out for.
  if (!preferredHeight || preferredHeight->x != width) {
    // Without a width yet, one line is the best guess.
    const Vec2 box{width > 0 ? width : TextLayout::Unlimited, TextLayout::Unlimited};
    preferredHeight = Vec2{width, std::ceil(LayoutIn(box, false).extent.y)};
  }
  return preferredHeight->y;
}

bool Text::HasGlyph(char32_t character) const {
  const FontFacePtr face = TextFonts::Open(style.font, false, style.size);
  return face && face->Has(character);
}

Vec2 Text::ToLayout(Vec2 place) const {
  const Rect box = DrawRect();
  // The layout counts y downwards from the corner of the rectangle, the object upwards from its
  // pivot. Caret goes the opposite way, and both must treat `scroll` alike.
  return Vec2{place.x - scroll.x, -(place.y - scroll.y)} - box.Position();
}

const std::string* Text::LinkAt(Vec2 place) const {
  const int index = Layout().CharacterAt(ToLayout(place));
  if (index < 0) return nullptr;
  const int link = Markup().RunOf(Layout().characters[index]).link;
  return link < 0 ? nullptr : &Markup().links[link];
}

Rect Text::Caret(size_t character) const {
  const Rect caret = Layout().Caret(character).Moved(DrawRect().Position());
  // With y turned round, the lower edge becomes the origin: without scrolling, a caret from 10 to
  // 30 below the pivot gets y -30 and the height 20.
  return {caret.x + scroll.x, scroll.y - caret.Bottom(), caret.width, caret.height};
}

size_t Text::CaretAt(Vec2 place) const { return Layout().CaretAt(ToLayout(place)); }

// Letters are drawn at the size that they have on the screen, but not anew in each frame of a growing popup
// or a breathing button.
float Text::PixelsFor(const DrawContext& context) {
  // Letters drawn for 2 pixels a unit are kept while the scale grows to 2.5, and made anew past
  // 2.6 or once two draws in a row have the same scale. In the very first draw nothing is settled,
  // so the screen's own scale serves.
  const bool settled = std::abs(context.pixels - pixelsBefore) < 1e-5f * context.pixels;
  const bool farOff = context.pixels > pixels * 1.3f || context.pixels < pixels * 0.7f;
  pixelsBefore = context.pixels;
  if (settled || context.still || (pixels > 0 && farOff)) pixels = context.pixels;
  if (pixels == 0) pixels = world().Get<Screen>().PixelsPerUnit();
  return pixels;
}

Rect Text::DrawnArea() const {
  const Rect box = DrawRect();
  if (style.overflow == TextOverflow::Clip) return box;
  const TextLayout& placed = Layout();
  const float rim = placed.size * 0.25f + look.outlineWidth + look.shadowSoftness +
                    std::max(std::abs(look.shadowOffset.x), std::abs(look.shadowOffset.y));
  // What sticks out is added on both sides, because the alignment decides where it goes: 130 in a
  // box of 100 gives an area 160 wide, before the rim.
  const Vec2 over{std::max(0.0f, placed.extent.x - box.width), std::max(0.0f, placed.extent.y - box.height)};
  return Rect{box.x - over.x, box.y - over.y, box.width + 2 * over.x, box.height + 2 * over.y}.Grown(rim);
}

void Text::Draw(DrawContext& context) {
  // Must come before the comparison below: new places for the letters reset `painted`, which can't
  // tell that by its own fields.
  const TextLayout& placed = Layout();
  const Painted now{look, color, PixelsFor(context), maxVisibleCharacters};
  if (painted != now) {
    painter.Record({Markup(), placed, style.font, look, color, now.pixels, maxVisibleCharacters,
                    world().Get<Sprites>()});
    painted = now;
  }
  const Rect box = DrawRect();
  const bool clip = style.overflow == TextOverflow::Clip &&
                    (placed.extent.x > box.width || placed.extent.y > box.height || scroll != Vec2{});
  // The clip is pushed only if something could stick out, and the same flag decides on the pop, so
  // that the two stay paired.
  if (clip) context.list.PushClip(context.transform.Bounds(box));
  painter.Draw(context, box.Position() + Vec2{scroll.x, -scroll.y});
  if (clip) context.list.PopClip();
}
