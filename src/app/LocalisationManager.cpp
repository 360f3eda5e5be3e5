#include "app/LocalisationManager.h"

#include <algorithm>
#include <array>

#include "app/AppStaticData.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"
#include "services/Services.h"

namespace {

constexpr const char *stringsFile = "Locale.csv", *tagsFile = "Tags.csv";

struct Offer {
  Language language;
  const char* remoteSwitch;  // null: always offered
};
// In the order of the sheets' columns.
const std::array<Offer, 6> offers = {{{{"en_GB", "English"}, nullptr},
                                      {{"pt_BR", "Português"}, nullptr},
                                      {{"es_ES", "Español"}, "spanishEnabled"},
                                      {{"it_IT", "Italiano"}, "italianEnabled"},
                                      {{"fr_FR", "Français"}, "frenchEnabled"},
                                      {{"de_DE", "Deutsch"}, "germanEnabled"}}};

// Database keys may not hold some characters.
std::string AsKey(std::string text) {
  for (char& c : text) {
    if (std::string_view(".$#[]/").find(c) != std::string_view::npos || static_cast<unsigned char>(c) < ' ')
      c = '-';
  }
  return text;
}

}  // namespace

LocalisationManager& LocalisationManager::Get() { return World::Current().Get<LocalisationManager>(); }

std::string LocalisationManager::Find(const Sheet& sheet, const std::string& key, size_t language) {
  const auto row = sheet.find(key);
  return row == sheet.end() || language >= row->second.size() ? "" : row->second[language];
}

std::string LocalisationManager::GetLocalisation(const std::string& key) {
  return Find(Get().strings, key, static_cast<size_t>(GetLanguageIndex()));
}

std::string LocalisationManager::GetLocalisedText(const std::string& key, const std::string& defaultText) {
  std::string plain = key;
  std::erase_if(plain, [](char c) { return c == '\n' || c == '\r'; });
  ReplaceAll(plain, "\\n", "");
  std::string text = GetLocalisation(plain);
  if (text.empty()) {
    Get().ReportMissing(plain);
    text = Find(Get().strings, plain, 0);
  }
  if (text.empty()) text = defaultText;
  ReplaceAll(text, "\\n", "\n");
  return text;
}

std::string LocalisationManager::GetTag(const std::string& name) {
  const std::string tag = Find(Get().tags, name, static_cast<size_t>(GetLanguageIndex()));
  return tag.empty() ? name : tag;
}

std::unordered_map<std::string, std::string> LocalisationManager::TagNames() {
  std::unordered_map<std::string, std::string> names;
  for (const auto& [name, texts] : Get().tags) names[name] = GetTag(name);
  return names;
}

std::string LocalisationManager::GetCardIconSpriteName(const std::string& name) {
  return Get().languageKey == "pt_BR" ? name + "_pt" : name;
}

int LocalisationManager::GetLanguageIndex() {
  const std::string& key = Get().languageKey;
  const auto found = std::find_if(offers.begin(), offers.end(),
                                  [&](const Offer& offer) { return offer.language.key == key; });
  return found == offers.end() ? 0 : static_cast<int>(found - offers.begin());
}

std::vector<Language> LocalisationManager::Languages() const {
  std::vector<Language> languages;
  const bool onlyEnglish = RemoteConfigVariablesManager::GetBoolVariable("forceEnglish");
  for (const Offer& offer : offers) {
    if (!languages.empty() && onlyEnglish) break;
    if (!offer.remoteSwitch || RemoteConfigVariablesManager::GetBoolVariable(offer.remoteSwitch))
      languages.push_back(offer.language);
  }
  return languages;
}

void LocalisationManager::SetLanguage(const std::string& key) {
  const auto offered = Languages();
  const bool isOffered = std::any_of(offered.begin(), offered.end(),
                                     [&](const Language& language) { return language.key == key; });
  const std::string chosen = isOffered ? key : offers.front().language.key;
  // One that isn't offered at present may be again.
  if (isOffered || key.empty()) Services::Current().preferences.SetText("language", chosen);
  if (chosen == std::exchange(languageKey, chosen)) return;
  languageChanged();
}

void LocalisationManager::ChooseLanguage() {
  Services& services = Services::Current();
  if (const std::string known = services.preferences.GetText("language"); !known.empty())
    return SetLanguage(known);
  const std::string device = services.device.locale.substr(0, 2);
  const auto spoken = std::find_if(offers.begin(), offers.end(), [&](const Offer& offer) {
    return offer.language.key.starts_with(device);
  });
  SetLanguage(spoken == offers.end() ? "" : spoken->language.key);
  if (device != "en") services.preferences.SetInt(tellsLanguage, 1);
  // The cards come with English texts.
  if (GetLanguageIndex() != 0) AppStaticData::Get().hasNewPlayerChangedLanguage = true;
}

// "key|en|pt|es|it|fr|de" in each line. The last line counts only when it is whole.
LocalisationManager::Sheet LocalisationManager::ReadSheet(std::string_view text) {
  Sheet sheet;
  for (size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
    std::string_view line = text.substr(0, end);
    if (line.ends_with('\r')) line.remove_suffix(1);
    const size_t bar = line.find('|');
    if (bar == line.npos || bar == 0) continue;
    std::vector<std::string>& texts = sheet[std::string(line.substr(0, bar))];
    texts.clear();
    for (size_t start = bar + 1; start <= line.size();) {
      const size_t next = std::min(line.find('|', start), line.size());
      texts.emplace_back(line.substr(start, next - start));
      start = next + 1;
    }
  }
  return sheet;
}

LocalisationManager::Sheet LocalisationManager::KeptSheet(const std::filesystem::path& file) {
  try {
    return std::filesystem::exists(file) ? ReadSheet(ReadFile(file)) : Sheet();
  } catch (const DataError& error) {
    LogWarning("{}", error.what());
    return {};
  }
}

void LocalisationManager::UseKeptSheets() {
  const Services& services = Services::Current();
  if (strings.empty()) strings = KeptSheet(services.data / stringsFile);
  if (tags.empty()) tags = KeptSheet(services.data / tagsFile);
  const std::string key = services.preferences.GetText("language");
  if (!strings.empty() && !key.empty()) SetLanguage(key);
}

void LocalisationManager::LoadSheets(std::function<void(bool)> done) {
  const Configuration& configuration = AppStaticData::Get().configuration;
  const auto left = std::make_shared<int>(2);
  const auto loaded = [this, left, done = std::move(done)] {
    if (--*left == 0) done(!strings.empty() && !tags.empty());
  };
  LoadSheet(configuration.localeUrl, stringsFile, strings, loaded);
  LoadSheet(configuration.tagsUrl, tagsFile, tags, loaded);
}

void LocalisationManager::LoadSheet(const std::string& address, const std::string& file, Sheet& sheet,
                                    std::function<void()> done) {
  Services& services = Services::Current();
  services.network->Send(
      {.url = address, .timeout = 10},
      [path = services.data / file, &sheet, done = std::move(done)](const HttpResponse& response) {
        Sheet fetched = response.Ok() ? ReadSheet(response.body) : Sheet();
        if (fetched.empty()) {
          LogWarning("{} can't be fetched ({} {}); the texts kept last are used", path.filename().string(),
                     response.status, response.error);
          fetched = KeptSheet(path);
        } else {
          try {
            WriteFile(path, response.body);
          } catch (const DataError& error) {
            LogWarning("{}", error.what());
          }
        }
        if (!fetched.empty()) sheet = std::move(fetched);
        done();
      });
}

void LocalisationManager::ReportMissing(const std::string& key) {
  if (strings.empty() || key.empty() || !reported.insert(languageKey + key).second) return;
  LogInfo("No text in {} for \"{}\"", languageKey, key);
  Services& services = Services::Current();
  std::string version = services.device.version;
  std::replace(version.begin(), version.end(), '.', '-');
  services.database.Reference("localisation_errors/" + version + "/" + languageKey + "/" + AsKey(key))
      .Increment();
}
