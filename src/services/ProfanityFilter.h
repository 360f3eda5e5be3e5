#pragma once
#include <string>
#include <string_view>
#include <vector>

class Network;

// Finds rude words in names, also with other characters between their letters.
class ProfanityFilter {
 public:
  void Load(Network& network);
  void SetWords(std::string_view lines);
  bool IsRude(std::string_view name) const;

 private:
  std::vector<std::string> words;
};
