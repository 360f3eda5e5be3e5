#include "operator/pictures/Subjects.h"

#include <algorithm>
#include <sstream>

#include "engine/data/Files.h"
#include "engine/data/Records.h"
#include "engine/data/Unicode.h"

namespace {

constexpr struct {
  const char* name;
  PictureKind kind;
} kinds[] = {
    {"card", PictureKind::Card},
    {"logo", PictureKind::Logo},
    {"album", PictureKind::Logo},
    {"collection", PictureKind::Logo},
    {"combo", PictureKind::Icon},
    {"avatar", PictureKind::Avatar},
    {"background", PictureKind::Background},
    {"bg_images", PictureKind::Background},
    {"theme", PictureKind::Background},
    {"back", PictureKind::CardBack},
    {"card_back", PictureKind::CardBack},
    {"card_backs", PictureKind::CardBack},
    {"game_card_backs", PictureKind::CardBack},
    {"sleeve", PictureKind::Sleeve},
    {"deck_sleeve", PictureKind::Sleeve},
    {"deck_sleeve_images", PictureKind::Sleeve},
    {"taunt", PictureKind::Taunt},
    {"badge", PictureKind::Icon},
    {"currency", PictureKind::Icon},
    {"icon", PictureKind::Icon},
    {"banner", PictureKind::Banner},
};

constexpr const char* rarities[] = {"COMMON", "RARE", "EPIC", "LEGENDARY"};

std::vector<std::string> WordsOf(const std::string& text) {
  std::vector<std::string> words(1);
  for (const char c : text) {
    if (c == ' ' || c == '_' || c == '/' || c == '.') {
      if (!words.back().empty()) words.emplace_back();
    } else {
      words.back() += c;
    }
  }
  if (words.back().empty()) words.pop_back();
  return words;
}

std::string Joined(const std::vector<std::string>& words, size_t from) {
  std::string text;
  for (size_t i = from; i < words.size(); ++i) text += (text.empty() ? "" : " ") + words[i];
  return text;
}

std::optional<PictureKind> KindNamed(std::string_view name) {
  const auto found =
      std::find_if(std::begin(kinds), std::end(kinds), [&](const auto& k) { return k.name == name; });
  return found == std::end(kinds) ? std::nullopt : std::optional(found->kind);
}

// The same on every machine, so that a key always shows the same.
size_t HashOf(std::string_view text) {
  uint64_t hash = 14695981039346656037u;
  for (const unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
  return hash ^ hash >> 31;
}

}  // namespace

Subjects::Subjects(const std::filesystem::path& words, const std::filesystem::path& content) {
  std::istringstream lines(ReadFile(words));
  for (std::string line; std::getline(lines, line);) {
    const size_t blank = line.find(' ');
    if (!line.empty() && line[0] != '#' && blank != line.npos)
      drawingOf[line.substr(0, blank)] = line.substr(blank + 1);
  }
  AddContent(content);
  if (albums.empty()) albums.push_back({.album = "LOL", .colour = {95, 0.6, 0.45}, .drawing = "oak"});
}

void Subjects::AddContent(const std::filesystem::path& content) {
  if (!std::filesystem::exists(content / "albums.json")) return;
  std::unordered_map<std::string, Colour> colours;
  for (const Json& album : ParseJson(ReadFile(content / "albums.json"))) {
    const std::string code = ValueOr(album, "code", "");
    colours[code] = Colour::FromHex(ValueOr(album, "colour", "#4488cc"));
    albums.push_back({PictureKind::Logo, code, colours[code], DrawingFor("", {code, "Place"})});
    Add(code, albums.back());
  }
  for (const auto& file : std::filesystem::directory_iterator(content / "cards")) {
    const Json collection = ParseJson(ReadFile(file.path()));
    const std::string album = ValueOr(collection, "album", ""), code = ValueOr(collection, "code", "");
    const Subject logo{PictureKind::Logo, album, colours[album],
                       DrawingFor("", {"collection_" + code, album, "Place"})};
    Add("collection_" + code, logo);
    Add(code, logo);
    for (const Json& card : collection.at("cards")) {
      const std::string cardCode = ValueOr(card, "code", ""), name = ValueOr(card, "name", ""),
                        rarity = ValueOr(card, "rarity", "COMMON");
      std::vector<std::string> fallbacks = ValueOr(card, "tags", std::vector<std::string>());
      for (std::string& tag : fallbacks) std::replace(tag.begin(), tag.end(), ' ', '_');
      fallbacks.insert(fallbacks.end(), {"collection_" + code, album, "Place"});
      const auto own = drawingOf.find(cardCode);
      const auto place = std::find(std::begin(rarities), std::end(rarities), rarity);
      const std::string landscape = ValueOr(card, "landscape", ValueOr(collection, "landscape", album));
      // A collection may have the same code: the card has it first.
      known[ToLower(cardCode)] = {PictureKind::Card, landscape, colours[album],
                                  own != drawingOf.end() ? own->second : DrawingFor(name, fallbacks),
                                  static_cast<int>(place - std::begin(rarities))};
    }
  }
  for (const Json& cosmetic : ParseJson(ReadFile(content / "cosmetics.json"))) {
    const std::string key = ValueOr(cosmetic, "key", ""),
                      name = ValueOr(cosmetic, "name", ValueOr(cosmetic, "text", ""));
    Subject subject = Invent(KindNamed(ValueOr(cosmetic, "type", "")).value_or(PictureKind::Icon),
                             name.empty() ? key : name);
    if (const auto own = drawingOf.find(key); own != drawingOf.end()) subject.drawing = own->second;
    // What takes longest to get shines most.
    if (const int level = ValueOr(cosmetic, "level", 0)) subject.splendour = 1 + std::min(level / 20, 3);
    if (cosmetic.contains("product")) subject.splendour = 3;
    subject.album = ValueOr(cosmetic, "landscape", subject.album);
    if (cosmetic.contains("colour")) subject.colour = Colour::FromHex(ValueOr(cosmetic, "colour", ""));
    if (subject.kind == PictureKind::Avatar) faces.push_back(subject);
    if (subject.kind == PictureKind::Background) subject.scenery = key;
    Add(key, std::move(subject));
  }
}

void Subjects::Add(const std::string& key, Subject subject) {
  known.emplace(ToLower(key), std::move(subject));
}

std::string Subjects::DrawingFor(const std::string& name, const std::vector<std::string>& fallbacks) const {
  const std::vector<std::string> words = WordsOf(ToLower(name));
  for (auto word = words.rbegin(); word != words.rend(); ++word) {
    if (const auto found = drawingOf.find(*word); found != drawingOf.end()) return found->second;
  }
  for (const std::string& fallback : fallbacks) {
    if (const auto found = drawingOf.find(fallback); found != drawingOf.end()) return found->second;
  }
  return {};
}

const Subject& Subjects::AlbumFor(const std::string& name, size_t otherwise) const {
  for (const std::string& word : WordsOf(ToLower(name))) {
    const auto place = drawingOf.find("@" + word);
    if (place == drawingOf.end()) continue;
    const auto album = std::find_if(albums.begin(), albums.end(),
                                    [&](const Subject& subject) { return subject.album == place->second; });
    if (album != albums.end()) return *album;
  }
  return albums[otherwise % albums.size()];
}

Subject Subjects::Invent(PictureKind kind, const std::string& name) const {
  const size_t hash = HashOf(name);
  Subject subject = AlbumFor(name, hash);
  subject.kind = kind;
  subject.colour.hue += static_cast<double>(hash / 16 % 40) - 20;
  if (const std::string drawing = DrawingFor(name, {}); !drawing.empty()) {
    subject.drawing = drawing;
  } else if (kind == PictureKind::Avatar && !faces.empty()) {
    subject = faces[hash % faces.size()];  // of those that players wear, as numbered ones have none
  }
  return subject;
}

Subject Subjects::Find(const std::string& key) const {
  std::string lower = ToLower(key.substr(0, key.rfind(".png")));
  // What stands in the names of free sleeves and card backs beside their subject: "OceanDeckImage_3".
  if (lower.starts_with("deck_sleeve_images/") && lower.ends_with("_3")) lower.resize(lower.size() - 2);
  for (const std::string_view word : {"deckimage", "cardbackgame", "cardback"})
    if (const size_t place = lower.find(word); place != lower.npos) lower.erase(place, word.size());
  if (const auto found = known.find(lower); found != known.end()) return found->second;
  // The longest kind that the key begins with: "card_back_x" is no card.
  for (size_t end = lower.find_last_of("_/"); end != lower.npos && end > 0;
       end = lower.find_last_of("_/", end - 1)) {
    const auto kind = KindNamed(lower.substr(0, end));
    if (!kind) continue;
    const auto found = known.find(lower.substr(end + 1));
    if (found == known.end()) return Invent(*kind, Joined(WordsOf(lower.substr(end + 1)), 0));
    Subject subject = found->second;
    subject.kind = *kind;
    return subject;
  }
  return Invent(PictureKind::Other, Joined(WordsOf(lower), 0));
}
