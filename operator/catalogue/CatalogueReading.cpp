#include "operator/catalogue/CatalogueReading.h"

#include <fmt/format.h>

#include <algorithm>

#include "operator/catalogue/AbilityText.h"

namespace {

bool IsCode(const std::string& text) {
  return !text.empty() &&
         std::ranges::all_of(text, [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); });
}

bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> list) {
  return std::ranges::find(list, text) != list.end();
}

}  // namespace

void Catalogue::Reading::Run() {
  ReadAlbums();
  std::vector<std::string> names;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(folder / "cards", missing))
    if (entry.path().extension() == ".json") names.push_back("cards/" + entry.path().filename().string());
  std::ranges::sort(names);
  for (const std::string& name : names) ReadCollection(name);
  if (entries.empty()) problems.push_back("cards/: there are no cards");
  OrderCollections();
  ReadCombos();
  ReadFormulas();
  for (const Entry& entry : entries) ReadAbility(entry);
  ReadCosmetics();
  ReadLoadingTexts();
  std::ranges::sort(catalogue.cards, {}, [](const auto& card) { return card->id; });
}

const ContentFile& Catalogue::Reading::Open(const std::string& name) {
  return *files.emplace_back(std::make_unique<ContentFile>(folder, name, problems));
}

void Catalogue::Reading::ReadAlbums() {
  const ContentFile& file = Open("albums.json");
  for (const Json& json : file.All()) {
    const ContentAlbum album = file.Read<ContentAlbum>(json);
    if (!IsCode(album.code) || !groupCodes.insert(album.code).second)
      file.Report(json, "no code, or one that is taken: " + album.code);
    albumCodes.insert(album.code);
    auto& record = *catalogue.collections.emplace_back(std::make_unique<Collection>());
    record.id = album.id;
    record.code = record.album = album.code;
    record.name = album.name;
    record.description = album.description;
    record.year = 2019;
    record.order = static_cast<int>(catalogue.collections.size());
    record.file = file.name;
  }
}

void Catalogue::Reading::ReadCollection(const std::string& name) {
  const ContentFile& file = Open(name);
  const Json& json = file.All();
  auto& collection = *catalogue.collections.emplace_back(std::make_unique<Collection>());
  static_cast<ContentCollection&>(collection) = file.Read<ContentCollection>(json);
  collection.file = name;
  const auto report = [&](const std::string& what) { file.Report(json, collection.code + ": " + what); };

  if (!IsCode(collection.code) || !groupCodes.insert(collection.code).second)
    report("no code, or one that is taken");
  const auto album = std::ranges::find_if(catalogue.collections,
                                          [&](const auto& other) { return other->code == collection.album; });
  if (!albumCodes.contains(collection.album)) {
    report("no such album: " + collection.album);
  } else {
    collection.parent = (*album)->id;
  }
  const auto sameId = std::ranges::count_if(catalogue.collections,
                                            [&](const auto& other) { return other->id == collection.id; });
  if (collection.id <= 0 || sameId > 1) report(fmt::format("no id, or one that is taken: {}", collection.id));
  const Json* cards = FindMember(json, "cards");
  if (!cards || !cards->is_array()) return report("there are no cards");
  for (const Json& card : *cards) ReadCard(file, card, collection);
  collection.cards = nullptr;
}

void Catalogue::Reading::ReadCard(const ContentFile& file, const Json& json, Collection& collection) {
  auto& card = *catalogue.cards.emplace_back(std::make_unique<Card>());
  static_cast<ContentCard&>(card) = file.Read<ContentCard>(json);
  card.collection = &collection;
  entries.push_back({&file, &json, &card});
  const auto check = [&](bool sound, const std::string& what) {
    if (!sound) file.Report(json, card.code + ": " + what);
  };

  check(IsCode(card.code) && catalogue.cardsByCode.emplace(card.code, &card).second,
        "no code of capitals and digits, or one that is taken");
  check(card.id > 0 && catalogue.cardsById.emplace(card.id, &card).second,
        fmt::format("no id, or one that is taken: {}", card.id));
  check(!card.name.empty() && !card.fact.empty(), "a card needs a name and a fact");
  const auto tier = NumberOfRarity(card.rarity);
  check(tier.has_value(), "no such rarity: " + card.rarity);
  card.tier = tier.value_or(0);
  check(card.power >= 0 && card.energy >= 0, "power and energy can't be negative");
  check(IsOneOf(card.acquire, {"normal", "limited", "crafted", "level", "referral"}),
        "no such way to acquire it: " + card.acquire);
  check(card.family.empty() == (card.rank == 0), "family and rank go together");
  check(!card.tags.empty(), "the first tag says what the card shows");
  for (const std::string& tag : card.tags) {
    check(tag.find_first_of("_,!") == tag.npos, "a tag can't hold \"_\", \",\" or \"!\": " + tag);
    tags.insert(tag);
  }
  if (!card.withdrawn) ++collection.size;
}

// The albums stand in the order of their file, the collections of an album by id.
void Catalogue::Reading::OrderCollections() {
  std::ranges::stable_sort(catalogue.collections, {}, [](const auto& collection) {
    return std::pair(collection->parent != 0, collection->parent ? collection->id : 0);
  });
  std::unordered_map<int, int> places;
  for (const auto& collection : catalogue.collections)
    if (collection->parent) collection->order = ++places[collection->parent];
}

Catalogue::Card* Catalogue::Reading::Find(const ContentFile& file, const Json& at, const std::string& code) {
  const auto found = catalogue.cardsByCode.find(code);
  if (found != catalogue.cardsByCode.end()) return const_cast<Card*>(found->second);
  file.Report(at, "no such card: " + code);
  return nullptr;
}

void Catalogue::Reading::ReadCombos() {
  const ContentFile& file = Open("combos.json");
  for (const Json& json : file.All()) {
    auto& combo = *catalogue.combos.emplace_back(std::make_unique<Combo>());
    static_cast<ContentCombo&>(combo) = file.Read<ContentCombo>(json);
    if (combo.cards.size() < 2 || combo.cards.size() > 3)
      file.Report(json, combo.name + ": a combo has two or three cards");
    for (const std::string& code : combo.cards) {
      Card* card = Find(file, json, code);
      if (!card) continue;
      if (card->combo) file.Report(json, code + " is in two combos, or twice in one");
      card->combo = &combo;
    }
  }
}

void Catalogue::Reading::ReadFormulas() {
  constexpr size_t mostIngredients = 6;
  const ContentFile& file = Open("formulas.json");
  std::unordered_set<int> ids;
  catalogue.formulas.reserve(file.All().size());  // cards point to them
  for (const Json& json : file.All()) {
    const ContentFormula& formula = catalogue.formulas.emplace_back(file.Read<ContentFormula>(json));
    if (formula.id <= 0 || !ids.insert(formula.id).second)
      file.Report(json, fmt::format("no id, or one that is taken: {}", formula.id));
    if (formula.from.empty() || formula.from.size() > mostIngredients)
      file.Report(json, fmt::format("a formula has one to {} ingredients", mostIngredients));
    if (Card* product = Find(file, json, formula.makes)) {
      if (product->madeBy) file.Report(json, formula.makes + " has two formulas");
      if (!IsOneOf(product->rarity, {"FUSION", "ULTRAFUSION"}))
        file.Report(json, formula.makes + " must have the rarity FUSION or ULTRAFUSION");
      product->madeBy = &formula;
    }
    for (const auto& [code, copies] : formula.from) {
      Card* ingredient = Find(file, json, code);
      if (!ingredient) continue;
      if (copies <= 0) file.Report(json, code + ": a formula needs at least one copy");
      if (ingredient->acquire != "normal") file.Report(json, code + " comes only once, and is an ingredient");
      if (ingredient->usedIn) file.Report(json, code + " is an ingredient of two formulas");
      ingredient->usedIn = &formula;
    }
  }
}

void Catalogue::Reading::ReadAbility(const Entry& entry) {
  const auto& [file, json, card] = entry;
  const Json* ability = FindMember(*json, "ability");
  if (!ability) return;
  card->ability = file->Read<ContentAbility>(*ability);
  if (card->ability.text.empty() || card->ability.title.empty())
    file->Report(*ability, card->code + ": an ability needs a title and a text");
  const AbilityReferences references{
      .isCard = [this](auto& code) { return catalogue.cardsByCode.contains(code); },
      .isCollection = [this](auto& code) { return groupCodes.contains(code) && !albumCodes.contains(code); },
      .isAlbum = [this](auto& code) { return albumCodes.contains(code); },
      .isTag = [this](auto& tag) { return tags.contains(tag); }};
  const Json* effects = FindMember(*ability, "effects");
  if (!effects || !effects->is_array() || effects->empty())
    return file->Report(*ability, card->code + ": an ability needs effects");
  for (const Json& effect : *effects) {
    const auto report = [&](const std::string& what) { file->Report(effect, card->code + ": " + what); };
    card->abilities.push_back(TranslateAbility(effect, references, report));
    if (ValueOr(effect, "combo", 0) == 1 && !card->combo) report("the card is in no combo");
  }
}

void Catalogue::Reading::ReadCosmetics() {
  const ContentFile& file = Open("cosmetics.json");
  std::unordered_set<std::string> keys;
  std::unordered_set<int> ids;
  for (const Json& json : file.All()) {
    const Cosmetic& cosmetic = catalogue.cosmetics.emplace_back(Cosmetic{file.Read<ContentCosmetic>(json)});
    const auto check = [&](bool sound, const std::string& what) {
      if (!sound) file.Report(json, cosmetic.key + ": " + what);
    };
    check(!cosmetic.key.empty() && keys.insert(cosmetic.key).second, "no key, or one that is taken");
    check(cosmetic.id > 0 && ids.insert(cosmetic.id).second,
          fmt::format("no id, or one that is taken: {}", cosmetic.id));
    check(IsOneOf(cosmetic.type, {"avatar", "background", "card_back", "deck_sleeve", "taunt"}),
          "no such type: " + cosmetic.type);
    check((cosmetic.category == "Classic") == cosmetic.key.starts_with("classic_"),
          "the keys of the category Classic, and no others, begin with \"classic_\"");
    if (cosmetic.type == "taunt")
      check(IsOneOf(cosmetic.taunt, {"text", "emote"}) && !cosmetic.text.empty(),
            "a taunt is \"text\" or \"emote\" and has a text");
  }
}

void Catalogue::Reading::ReadLoadingTexts() {
  const ContentFile& facts = Open("facts.json");
  for (const Json& json : facts.All()) {
    const auto& fact = catalogue.facts.emplace_back(facts.Read<ContentFact>(json));
    if (!albumCodes.contains(fact.category)) facts.Report(json, "no such album: " + fact.category);
  }
  const ContentFile& tips = Open("tips.json");
  for (const Json& json : tips.All()) {
    const auto& tip = catalogue.tips.emplace_back(tips.Read<ContentTip>(json));
    if (tip.category != 0 && tip.category != 1) tips.Report(json, "a tip's category is 0 or 1");
  }
}
