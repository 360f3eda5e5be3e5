#pragma once
#include <charconv>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// Texts are UTF-8. Lengths and places are counted in UTF-16 units wherever the backend and other players do
// so.
size_t Utf16Length(std::string_view text);
// Clamped to the text. Half of a surrogate pair at either end is left out.
std::string Utf16Substring(std::string_view text, size_t start, size_t length = std::string::npos);

// One value a character. Broken bytes become U+FFFD.
std::u32string ToCharacters(std::string_view text);
std::string FromCharacters(std::u32string_view characters);

// Without white space at both ends.
std::string_view Trimmed(std::string_view text);
// As it was given out, however a player has typed or pasted it.
std::string TypedCode(std::string_view text);

void ReplaceAll(std::string& text, std::string_view from, std::string_view to);

// The whole text as a number, or nothing.
template <class Number = int>
std::optional<Number> ToNumber(std::string_view text) {
  Number number{};
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

std::string RemoveAccents(std::string_view text);

// The same in every language, one character for one character.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);
// For what is searched and what a player types: accents, letter case and a phone's curly quotes don't matter.
std::string SearchKey(std::string_view text);

// Below, equal to or above zero, in the order that readers of the language expect ("en", "pt-BR").
int CompareInLanguage(std::string_view a, std::string_view b, const std::string& language = "en");
