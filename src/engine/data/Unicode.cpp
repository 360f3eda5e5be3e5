#include "engine/data/Unicode.h"

#include <unicode/coll.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <memory>
#include <unordered_map>

namespace {

icu::StringPiece Piece(std::string_view text) { return {text.data(), static_cast<int32_t>(text.size())}; }

std::string Utf8(const icu::UnicodeString& text) {
  std::string result;
  return text.toUTF8String(result);
}

// Each with its own bytes.
template <class F>
void ForEachCharacter(std::string_view text, F visit) {
  const auto length = static_cast<int32_t>(text.size());
  for (int32_t i = 0; i < length;) {
    const int32_t first = i;
    UChar32 character;
    U8_NEXT_OR_FFFD(text.data(), i, length, character);
    visit(character, text.substr(first, i - first));
  }
}

void Append(std::string& text, UChar32 character) {
  char bytes[U8_MAX_LENGTH];
  int32_t size = 0;
  U8_APPEND_UNSAFE(bytes, size, character);
  text.append(bytes, static_cast<size_t>(size));
}

template <class F>
std::string MapCharacters(std::string_view text, F map) {
  std::string result;
  result.reserve(text.size());
  ForEachCharacter(text, [&](UChar32 character, std::string_view) { Append(result, map(character)); });
  return result;
}

std::string Folded(std::string_view text) {
  return MapCharacters(text, [](UChar32 c) { return u_foldCase(c, U_FOLD_CASE_DEFAULT); });
}

}  // namespace

std::u32string ToCharacters(std::string_view text) {
  std::u32string characters;
  characters.reserve(text.size());
  ForEachCharacter(text, [&](UChar32 character, std::string_view) {
    characters.push_back(static_cast<char32_t>(character));
  });
  return characters;
}

std::string FromCharacters(std::u32string_view characters) {
  std::string text;
  text.reserve(characters.size());
  for (const char32_t character : characters) Append(text, static_cast<UChar32>(character));
  return text;
}

size_t Utf16Length(std::string_view text) {
  size_t count = 0;
  ForEachCharacter(text, [&](UChar32 character, std::string_view) { count += U16_LENGTH(character); });
  return count;
}

std::string Utf16Substring(std::string_view text, size_t start, size_t length) {
  std::string result;
  size_t place = 0;
  const size_t end = length > std::string::npos - start ? std::string::npos : start + length;
  ForEachCharacter(text, [&](UChar32 character, std::string_view bytes) {
    const size_t after = place + U16_LENGTH(character);
    if (place >= start && after <= end) result += bytes;
    place = after;
  });
  return result;
}

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view space = " \t\r\n";
  const size_t first = text.find_first_not_of(space);
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(space) + 1 - first);
}

std::string TypedCode(std::string_view text) { return ToUpper(Trimmed(text)); }

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t place = text.find(from); place != text.npos; place = text.find(from, place + to.size()))
    text.replace(place, from.size(), to);
}

std::string RemoveAccents(std::string_view text) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::UnicodeString split =
      icu::Normalizer2::getNFDInstance(status)->normalize(icu::UnicodeString::fromUTF8(Piece(text)), status);
  icu::UnicodeString plain;
  for (int32_t i = 0; i < split.length(); i = split.moveIndex32(i, 1)) {
    const UChar32 character = split.char32At(i);
    if (u_charType(character) != U_NON_SPACING_MARK) plain.append(character);
  }
  return Utf8(icu::Normalizer2::getNFCInstance(status)->normalize(plain, status));
}

// As a whole: "ß" becomes "SS".
std::string ToUpper(std::string_view text) {
  return Utf8(icu::UnicodeString::fromUTF8(Piece(text)).toUpper(icu::Locale::getRoot()));
}
std::string ToLower(std::string_view text) { return MapCharacters(text, u_tolower); }

bool EqualIgnoringCase(std::string_view a, std::string_view b) { return Folded(a) == Folded(b); }

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
  return Folded(text).find(Folded(part)) != std::string::npos;
}

std::string SearchKey(std::string_view text) {
  std::string key = RemoveAccents(ToLower(text));
  constexpr std::pair<const char*, const char*> letters[] = {
      {"œ", "oe"}, {"æ", "ae"}, {"ß", "ss"}, {"‘", "'"}, {"’", "'"}, {"“", "\""}, {"”", "\""}};
  for (const auto& [letter, typed] : letters) ReplaceAll(key, letter, typed);
  return key;
}

int CompareInLanguage(std::string_view a, std::string_view b, const std::string& language) {
  // A collator takes long to make, and may not be shared between threads.
  thread_local std::unordered_map<std::string, std::unique_ptr<icu::Collator>> collators;
  auto& collator = collators[language];
  UErrorCode status = U_ZERO_ERROR;
  if (!collator) collator.reset(icu::Collator::createInstance(icu::Locale(language.c_str()), status));
  if (!collator) return a.compare(b);
  return collator->compareUTF8(Piece(a), Piece(b), status);
}
