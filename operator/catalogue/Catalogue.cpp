#include "operator/catalogue/Catalogue.h"

#include <algorithm>
#include <chrono>
#include <mutex>

#include "operator/catalogue/CatalogueReading.h"

namespace {

// How much a card of each rarity is worth where cards are weighed against each other.
constexpr int strengths[] = {10, 16, 25, 40, 45, 60, 70, 80, 90};

const std::string combosFile = "combos.json", cosmeticsFile = "cosmetics.json";

constexpr int published = 2, withdrawn = 1;

Json OrNull(Json object) { return object.empty() ? Json() : object; }

}  // namespace

Catalogue::Catalogue(const std::filesystem::path& folder) : written(WrittenAt(folder)) {
  Problems problems;
  Reading(*this, folder, problems).Run();
  translations = Translations(folder / "translations", Texts(), problems);
  if (!problems.empty()) {
    std::string list;
    for (const std::string& problem : problems) list += "\n  " + problem;
    throw DataError("the content has faults:" + list, folder.string());
  }
  for (const auto& collection : collections) SetVersion(*collection);
  for (const auto& card : cards) SetVersion(*card);
  for (Cosmetic& cosmetic : cosmetics) SetVersion(cosmetic);
}

template <class T>
void Catalogue::SetVersion(T& record) const {
  // FNV-1a: stores keep the number, and std::hash may differ from one program to the next.
  uint64_t hash = 0xcbf29ce484222325;
  for (const std::string& language : Languages()) {
    std::string text = JsonText(Record(record, language));
    // It isn't in the record, but the game asks for it again once the card has come anew.
    if constexpr (std::is_same_v<T, Card>) text += Fact(record, language);
    for (const char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
  }
  record.version = static_cast<Version>(hash);
}

std::shared_ptr<const Catalogue> Catalogue::Shared(const std::filesystem::path& folder) {
  static std::mutex mutex;
  static std::unordered_map<std::string, std::shared_ptr<const Catalogue>> known;
  const std::lock_guard lock(mutex);
  std::shared_ptr<const Catalogue>& catalogue = known[folder.string()];
  if (!catalogue || catalogue->Written() != WrittenAt(folder))
    catalogue = std::make_shared<const Catalogue>(folder);
  return catalogue;
}

int64_t Catalogue::WrittenAt(const std::filesystem::path& folder) {
  int64_t newest = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    const auto time = std::chrono::file_clock::to_sys(entry.last_write_time()).time_since_epoch();
    newest = std::max<int64_t>(newest, std::chrono::duration_cast<std::chrono::milliseconds>(time).count());
  }
  return newest;
}

const Catalogue::Card* Catalogue::FindCard(int id) const {
  const auto found = cardsById.find(id);
  return found == cardsById.end() ? nullptr : found->second;
}

const Catalogue::Card* Catalogue::FindCard(const std::string& code) const {
  const auto found = cardsByCode.find(code);
  return found == cardsByCode.end() ? nullptr : found->second;
}

Json Catalogue::Record(const Card& card, const std::string& language) const {
  const auto text = [&](const char* member, const std::string& english) {
    return translations.Find(language, card.collection->file, card.code, member, english);
  };
  Json attributes = {{"code", card.code},   {"rarity_tier", card.tier}, {"acquireType", card.acquire},
                     {"power", card.power}, {"energy", card.energy},    {"tags", card.tags}};
  if (!card.abilities.empty()) {
    attributes["abilityTitle"] = text("title", card.ability.title);
    attributes["abilityPlaintextV2"] = text("text", card.ability.text);
    attributes["ability"] = card.abilities;
  }
  if (!card.family.empty()) {
    attributes["card_family"] = card.family;
    attributes["card_rank"] = card.rank;
  }
  if (card.madeBy) attributes["formula_id"] = {card.madeBy->id};

  Json assets = {{"img", "card_" + card.code}};
  if (card.combo) {
    Json partners = card.combo->cards;
    partners.erase(std::find(partners.begin(), partners.end(), card.code));
    attributes["comboName"] =
        translations.Find(language, combosFile, card.combo->name, "name", card.combo->name);
    attributes["comboComponents"] = std::move(partners);
    assets["comboIcon"] = "icon_" + card.combo->cards.front();
    assets["comboTitle"] = "banner_" + card.combo->cards.back();
  }
  Json usedIn = Json::object();
  if (card.usedIn) usedIn[std::to_string(card.usedIn->id)] = {{"quantity", card.usedIn->from.at(card.code)}};

  const Collection& collection = *card.collection;
  return {text("name", card.name),
          collection.id,
          card.withdrawn ? withdrawn : published,
          card.id,
          nullptr,
          OrNull(std::move(usedIn)),
          std::move(assets),
          StrengthOf(card),
          std::move(attributes),
          collection.code,
          collection.album};
}

Json Catalogue::Record(const Collection& collection, const std::string& language) const {
  const auto text = [&](const char* member, const std::string& english) {
    return translations.Find(language, collection.file, collection.code, member, english);
  };
  return {text("name", collection.name),
          collection.size,
          collection.code,
          collection.order,
          collection.parent,
          {{"team_logo", "collection_" + collection.code}},
          {{"year", std::to_string(collection.year)},
           {"description", text("description", collection.description)}}};
}

Json Catalogue::Record(const Cosmetic& cosmetic, const std::string& language) const {
  const auto text = [&](const char* member, const std::string& english) {
    return translations.Find(language, cosmeticsFile, cosmetic.key, member, english);
  };
  Json assets = {{"img", cosmetic.key}};
  if (cosmetic.type == "card_back") assets["img_game_premium"] = "card_back_" + cosmetic.key;
  Json attributes = {{"category", cosmetic.category}};
  if (cosmetic.type == "taunt") {
    attributes["type"] = cosmetic.taunt;
    attributes["text"] = {{"en", text("text", cosmetic.text)}};
  } else {
    attributes["name"] = text("name", cosmetic.name);
  }
  if (cosmetic.level > 0) attributes["level"] = cosmetic.level;
  if (!cosmetic.product.empty()) attributes["product"] = cosmetic.product;
  return {{"id", cosmetic.id},           {"filekey", cosmetic.key},
          {"type", cosmetic.type},       {"is_standard", cosmetic.category == "Classic"},
          {"assets", std::move(assets)}, {"attributes", std::move(attributes)}};
}

int Catalogue::StrengthOf(const Card& card) { return strengths[card.tier]; }

std::string Catalogue::Fact(const Card& card, const std::string& language) const {
  return translations.Find(language, card.collection->file, card.code, "fact", card.fact);
}

Translations::EnglishTexts Catalogue::Texts() const {
  Translations::EnglishTexts texts;
  for (const auto& collection : collections)
    texts[collection->file][collection->code] = {{"name", collection->name},
                                                 {"description", collection->description}};
  for (const auto& card : cards)
    texts[card->collection->file][card->code] = {{"name", card->name},
                                                 {"fact", card->fact},
                                                 {"title", card->ability.title},
                                                 {"text", card->ability.text}};
  for (const auto& combo : combos) texts[combosFile][combo->name] = {{"name", combo->name}};
  for (const Cosmetic& cosmetic : cosmetics)
    texts[cosmeticsFile][cosmetic.key] = {{"name", cosmetic.name}, {"text", cosmetic.text}};
  return texts;
}
