#include "operator/catalogue/Translations.h"

#include <algorithm>

namespace {

// The icons and numbers of an ability's text, sorted: languages put them in another order, but need them all.
std::vector<std::string> Marks(const std::string& text) {
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  const auto isIcon = [](char c) { return (c >= 'a' && c <= 'z') || c == '/'; };
  std::vector<std::string> marks;
  for (size_t start = 0; start < text.size(); ++start) {
    size_t end = start + 1;
    if (isDigit(text[start])) {
      while (end < text.size() && isDigit(text[end])) ++end;
    } else if (text[start] == ':') {
      while (end < text.size() && isIcon(text[end])) ++end;
      if (end == start + 1 || end == text.size() || text[end] != ':') continue;
      ++end;
    } else {
      continue;
    }
    marks.push_back(text.substr(start, end - start));
    start = end - 1;
  }
  std::ranges::sort(marks);
  return marks;
}

void Check(const ContentFile& file, const Json& at, const std::string& code,
           const Translations::Texts& english, const Translations::Texts& texts) {
  for (const auto& [member, text] : texts) {
    const std::string* original = english.Find(member);
    if (!original || original->empty()) {
      file.Report(at, code + " has no such text: " + member);
    } else if (text.empty()) {
      file.Report(at, code + ": a text that isn't translated is left out: " + member);
    } else if (member == "text" && Marks(text) != Marks(*original)) {
      file.Report(at, code + ": the icons or numbers aren't those of \"" + *original + "\"");
    }
  }
}

}  // namespace

Translations::Translations(const std::filesystem::path& folder, const EnglishTexts& english,
                           Problems& problems) {
  if (!std::filesystem::exists(folder)) return;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".json") continue;
    const std::string name = std::filesystem::relative(entry.path(), folder).generic_string();
    const std::string language = name.substr(0, name.find('/'));
    if (std::ranges::find(languages, language) == languages.end()) languages.push_back(language);

    const ContentFile file(folder, name, problems);
    const auto original = english.find(name.substr(std::min(language.size() + 1, name.size())));
    if (original == english.end()) {
      problems.push_back(name + ": the content has no such file");
      continue;
    }
    for (const auto& [code, json] : file.All().items()) {
      const auto known = original->second.find(code);
      if (known == original->second.end()) {
        file.Report(json, "no such entry: " + code);
        continue;
      }
      try {
        Texts& texts = translated[name][code] = FromJson<Texts>(json);
        Check(file, json, code, known->second, texts);
      } catch (const DataError& error) {
        file.Report(json, code + ": " + error.what());
      }
    }
  }
  std::ranges::sort(languages.begin() + 1, languages.end());
}

std::string Translations::Find(const std::string& language, const std::string& file, const std::string& code,
                               const std::string& member, const std::string& english) const {
  const auto entries = translated.find(language + "/" + file);
  if (entries == translated.end()) return english;
  const auto texts = entries->second.find(code);
  if (texts == entries->second.end()) return english;
  const std::string* text = texts->second.Find(member);
  return text ? *text : english;
}
