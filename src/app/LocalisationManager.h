#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/core/Event.h"

struct Language {
  std::string key;   // "pt_BR"
  std::string name;  // in the language itself
};

// The texts of the game in six languages, from two sheets that the operator serves.
class LocalisationManager {
 public:
  static LocalisationManager& Get();

  // These never fail. "\n" in a text becomes a line break.
  static std::string GetLocalisedText(const std::string& key, const std::string& defaultText = {});
  static std::string GetLocalisation(const std::string& key);      // "" when missing
  static std::string GetTag(const std::string& name);              // the name itself when missing
  static std::unordered_map<std::string, std::string> TagNames();  // of all tags, for another thread
  static std::string GetCardIconSpriteName(const std::string& name);
  // 0 English, 1 Brazilian Portuguese, 2 Spanish, 3 Italian, 4 French, 5 German
  static int GetLanguageIndex();

  // On the device while a new player is still to hear which language was found.
  static constexpr const char* tellsLanguage = "displayLocalisationPopup";

  std::string languageKey = "en_GB";
  Event<> languageChanged;
  // What the remote switches leave to choose from.
  std::vector<Language> Languages() const;
  // Remembers it; a language that isn't offered becomes English.
  void SetLanguage(const std::string& key);
  // The language remembered, or else the device's.
  void ChooseLanguage();

  // Until they are fetched, the sheets kept last and the language remembered do.
  void UseKeptSheets();
  // Fetches the sheets and keeps them as "Locale.csv" and "Tags.csv"; when that fails, those kept last are
  // used. `done` hears whether there are any texts.
  void LoadSheets(std::function<void(bool)> done);
  void ReadStrings(std::string_view sheet) { strings = ReadSheet(sheet); }

 private:
  using Sheet = std::unordered_map<std::string, std::vector<std::string>>;  // key -> a text for each language
  Sheet strings, tags;
  std::unordered_set<std::string> reported;

  static Sheet ReadSheet(std::string_view text);
  static Sheet KeptSheet(const std::filesystem::path& file);  // empty when there is none
  static std::string Find(const Sheet& sheet, const std::string& key, size_t language);
  void LoadSheet(const std::string& address, const std::string& file, Sheet& sheet,
                 std::function<void()> done);
  void ReportMissing(const std::string& key);
};
