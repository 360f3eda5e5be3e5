#include "cards/filters/CardSearch.h"

#include "engine/data/Unicode.h"

namespace {

std::string WithoutTags(std::string text) {
  size_t end = 0;
  for (size_t start = 0; (start = text.find('<', start)) != std::string::npos;) {
    if ((end = text.find('>', start)) == std::string::npos) break;
    text.erase(start, end - start + 1);
  }
  return text;
}

int CountOf(std::string_view text, std::string_view word) {
  int count = 0;
  for (size_t at = 0; (at = text.find(word, at)) != std::string_view::npos; at += word.size()) ++count;
  return count;
}

// What the player typed, taken apart once for all cards.
struct Search {
  std::string text;
  OrderedMap<std::string, int> words;  // and how often each was typed

  explicit Search(const std::string& typed) : text(SearchKey(typed)) {
    for (const std::string& word : SearchWords(typed)) ++words[word];
  }

  bool FindsWords(const RWCardModel& card, const std::string& name) const {
    std::string all =
        WithoutTags(name + " " + SearchKey(card.abilityText) + " " + SearchKey(card.abilityTitle));
    ReplaceAll(all, ":", " ");
    return std::ranges::all_of(words,
                               [&](const auto& word) { return CountOf(all, word.first) >= word.second; });
  }
};

constexpr size_t groups = 6, notFound = groups;

// How well the card fits, 0 being best.
size_t GroupOf(const RWCardModel& card, const Search& search, const TagNames& tagNames) {
  const std::string name = SearchKey(card.name);
  if (name == search.text) return 0;
  if (name.starts_with(search.text)) return 1;
  if (name.find(search.text) != std::string::npos) return 2;
  if (SearchKey(WithoutTags(card.abilityText)).find(search.text) != std::string::npos) return 3;
  if (SearchKey(card.abilityTitle).find(search.text) != std::string::npos) return 3;
  const auto fits = [&](const std::string& tag) {
    const auto shown = tagNames.find(tag);
    return SearchKey(shown == tagNames.end() ? tag : shown->second).find(search.text) != std::string::npos;
  };
  if (std::ranges::any_of(card.tags, fits)) return 4;
  return search.FindsWords(card, name) ? 5 : notFound;
}

}  // namespace

std::vector<std::string> SearchWords(const std::string& typed) {
  constexpr const char* separators = " .,";
  const std::string text = SearchKey(typed);
  std::vector<std::string> words;
  for (size_t start = 0; (start = text.find_first_not_of(separators, start)) != std::string::npos;) {
    const size_t end = std::min(text.find_first_of(separators, start), text.size());
    words.push_back(text.substr(start, end - start));
    start = end;
  }
  return words;
}

CardList SearchCards(const CardList& cards, const std::string& text, const TagNames& tagNames) {
  if (text.empty()) return cards;
  const Search search(text);
  std::array<CardList, groups + 1> found;
  for (const CardModel& card : cards) found.at(GroupOf(*card, search, tagNames)).push_back(card);
  CardList all;
  for (size_t group = 0; group < groups; ++group)
    all.insert(all.end(), found.at(group).begin(), found.at(group).end());
  return all;
}
