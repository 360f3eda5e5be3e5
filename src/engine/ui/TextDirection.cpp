#include "engine/ui/TextDirection.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/ushape.h>

#include <memory>

namespace {

constexpr char32_t nothing = 0x200B;

icu::UnicodeString Utf16(const std::u32string& text) {
  return icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()),
                                       static_cast<int32_t>(text.size()));
}

}  // namespace

bool TextDirection::HasRightToLeft(const std::u32string& text) {
  return std::ranges::any_of(text, [](char32_t code) {
    if (code < 0x590) return false;
    const UCharDirection direction = u_charDirection(static_cast<UChar32>(code));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
  });
}

std::u32string TextDirection::Join(const std::u32string& text) {
  const icu::UnicodeString before = Utf16(text);
  std::u16string after(static_cast<size_t>(before.length()), u' ');
  UErrorCode error = U_ZERO_ERROR;
  u_shapeArabic(before.getBuffer(), before.length(), after.data(), before.length(),
                U_SHAPE_LETTERS_SHAPE | U_SHAPE_LENGTH_FIXED_SPACES_NEAR | U_SHAPE_TEXT_DIRECTION_LOGICAL,
                &error);
  if (U_FAILURE(error)) return text;
  std::u32string joined = text;
  size_t unit = 0;
  for (char32_t& code : joined) {
    const char16_t shaped = after[unit];
    unit += code > 0xFFFF ? 2 : 1;
    if (code > 0xFFFF || shaped == code) continue;
    code = shaped == u' ' ? nothing : shaped;
  }
  return joined;
}

std::vector<TextDirection::Place> TextDirection::FromLeftToRight(const std::u32string& line) {
  std::u32string plain = line;
  for (char32_t& code : plain)  // what would turn the text around it
    if (u_hasBinaryProperty(static_cast<UChar32>(code), UCHAR_BIDI_CONTROL)) code = nothing;
  const icu::UnicodeString text = Utf16(plain);
  std::vector<size_t> characterOf;
  for (size_t i = 0; i < plain.size(); ++i) {
    characterOf.push_back(i);
    if (plain[i] > 0xFFFF) characterOf.push_back(plain.size());  // its second half
  }
  const std::unique_ptr<UBiDi, decltype(&ubidi_close)> bidi(ubidi_open(), ubidi_close);
  UErrorCode error = U_ZERO_ERROR;
  ubidi_setPara(bidi.get(), text.getBuffer(), text.length(), UBIDI_DEFAULT_LTR, nullptr, &error);
  std::vector<int32_t> units(characterOf.size());
  ubidi_getVisualMap(bidi.get(), units.data(), &error);
  std::vector<Place> places;
  for (size_t i = 0; i < units.size(); ++i) {
    const int32_t unit = U_FAILURE(error) ? static_cast<int32_t>(i) : units[i];
    const size_t character = characterOf[static_cast<size_t>(unit)];
    if (character < plain.size()) places.push_back({character, ubidi_getLevelAt(bidi.get(), unit) % 2 == 1});
  }
  return places;
}
