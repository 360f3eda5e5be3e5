#pragma once
#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

// The localisation sheets. One file for each feature in texts/strings/ and texts/tags/; a row is
// "key|en_GB|pt_BR|es_ES|it_IT|fr_FR|de_DE", "\n" in a text is a line break.
class Texts {
 public:
  explicit Texts(const std::filesystem::path& folder);

  const std::string& Strings() const { return strings; }
  const std::string& Tags() const { return tags; }
  // The best of the languages that are wanted, as browsers list them ("fr-CH, fr;q=0.9, en;q=0.8") or by its
  // own name ("fr_FR"); English when there is none of them.
  static std::string Choose(const std::string& wanted);
  // Falls back to English, then to the key without its "LK_".
  std::string Find(const std::string& key, const std::string& locale) const;
  const std::string& RudeWords() const { return rudeWords; }

 private:
  std::string strings, tags, rudeWords;
  std::unordered_map<std::string, std::vector<std::string>> byKey;
};
