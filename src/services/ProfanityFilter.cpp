#include "services/ProfanityFilter.h"

#include <algorithm>
#include <cctype>

#include "services/Network.h"

namespace {
std::string Letters(std::string_view text) {
  std::string letters;
  for (const unsigned char c : text) {
    if (std::isalnum(c)) letters += static_cast<char>(std::tolower(c));
  }
  return letters;
}
}  // namespace

void ProfanityFilter::Load(Network& network) {
  network.Send({.url = network.Address() + "texts/profanity.txt"}, [this](const HttpResponse& response) {
    if (response.Ok()) SetWords(response.body);
  });
}

void ProfanityFilter::SetWords(std::string_view lines) {
  words.clear();
  while (!lines.empty()) {
    const size_t end = std::min(lines.find('\n'), lines.size());
    if (std::string word = Letters(lines.substr(0, end)); !word.empty()) words.push_back(std::move(word));
    lines.remove_prefix(std::min(end + 1, lines.size()));
  }
}

bool ProfanityFilter::IsRude(std::string_view name) const {
  const std::string letters = Letters(name);
  return std::any_of(words.begin(), words.end(),
                     [&](const std::string& word) { return letters.find(word) != letters.npos; });
}
