#include "operator/Texts.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <iterator>
#include <sstream>

namespace {

constexpr std::array<const char*, 6> languages = {"en_GB", "pt_BR", "es_ES", "it_IT", "fr_FR", "de_DE"};

// Empty when the file is missing; ends in a whole row, so that sheets can follow one another.
std::string ReadRows(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  std::string text{std::istreambuf_iterator<char>(stream), {}};
  if (!text.empty() && text.back() != '\n') text += '\n';
  return text;
}

std::string ReadSheets(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
    if (entry.path().extension() == ".csv") files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  std::string sheet;
  for (const auto& file : files) sheet += ReadRows(file);
  return sheet;
}

}  // namespace

Texts::Texts(const std::filesystem::path& folder)
    : strings(ReadSheets(folder / "strings")),
      tags(ReadSheets(folder / "tags")),
      rudeWords(ReadRows(folder / "profanity.txt")) {
  std::istringstream rows(strings);
  for (std::string row; std::getline(rows, row);) {
    std::istringstream fields(row);
    std::string key;
    std::getline(fields, key, '|');
    std::vector<std::string>& texts = byKey[key];
    for (std::string text; std::getline(fields, text, '|');) texts.push_back(text);
  }
}

std::string Texts::Choose(const std::string& wanted) {
  std::string best = languages.front();
  double most = 0;
  std::istringstream list(wanted);
  for (std::string one; std::getline(list >> std::ws, one, ',');) {
    const size_t weight = one.find("q=");
    const double liking = weight == one.npos ? 1 : std::strtod(one.c_str() + weight + 2, nullptr);
    const auto known = std::ranges::find_if(
        languages, [&](std::string_view language) { return one.starts_with(language.substr(0, 2)); });
    if (known == languages.end() || liking <= most) continue;
    best = *known;
    most = liking;
  }
  return best;
}

std::string Texts::Find(const std::string& key, const std::string& locale) const {
  const auto row = byKey.find(key);
  if (row == byKey.end() || row->second.empty()) return key.substr(key.starts_with("LK_") ? 3 : 0);
  const size_t language = std::find(languages.begin(), languages.end(), locale) - languages.begin();
  const std::vector<std::string>& texts = row->second;
  return language < texts.size() && !texts[language].empty() ? texts[language] : texts.front();
}
