#pragma once
#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "operator/catalogue/ContentFile.h"

// The content's texts in other languages, from the files below translations/<language>/.
class Translations {
 public:
  using Texts = OrderedMap<std::string, std::string>;  // member -> text
  // What there is to translate, by the content's file and the entry's code.
  using EnglishTexts = std::unordered_map<std::string, std::unordered_map<std::string, Texts>>;

  Translations() = default;
  // Translations of what doesn't exist are problems, and so are those that lack an icon or a number.
  Translations(const std::filesystem::path& folder, const EnglishTexts& english, Problems& problems);

  const std::vector<std::string>& Languages() const { return languages; }  // English first
  // The English text when there is no other.
  std::string Find(const std::string& language, const std::string& file, const std::string& code,
                   const std::string& member, const std::string& english) const;

 private:
  std::vector<std::string> languages = {"en_GB"};
  // By "pt_BR/cards/SEA-reef.json", then code.
  std::unordered_map<std::string, std::unordered_map<std::string, Texts>> translated;
};
