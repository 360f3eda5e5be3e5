#include "operator/Nickname.h"

#include <algorithm>
#include <cctype>

#include "engine/data/Unicode.h"

namespace {

constexpr size_t shortest = 6, longest = 15;

bool IsPlain(unsigned char c) { return c < 128 && std::isalnum(c); }

std::string LowerLetters(std::string_view text) {
  std::string letters;
  std::ranges::copy_if(text, std::back_inserter(letters), IsPlain);
  return ToLower(letters);
}

bool IsRude(std::string_view name, std::string_view words) {
  const std::string letters = LowerLetters(name);
  while (!words.empty()) {
    const size_t end = std::min(words.find('\n'), words.size());
    const std::string word = LowerLetters(words.substr(0, end));
    if (!word.empty() && letters.find(word) != letters.npos) return true;
    words.remove_prefix(std::min(end + 1, words.size()));
  }
  return false;
}

}  // namespace

std::string FaultOfNickname(std::string_view name, std::string_view rudeWords) {
  if (Utf16Length(name) < shortest) return "Nickname must be at least 6 characters.";
  if (Utf16Length(name) > longest) return "This nickname is too long.";
  if (!std::ranges::all_of(name, [](unsigned char c) { return IsPlain(c) || c == '-' || c == '_'; }))
    return "This nickname is invalid.";
  // Who has no name yet is called so.
  if (ToLower(name).starts_with("guest") || IsRude(name, rudeWords)) return "This nickname is not permitted.";
  return "";
}
