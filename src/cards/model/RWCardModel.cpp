/*
 * Fills a card from a sync array and from the JSON texts it carries. FromSyncArray gives names to
 * the positions, sets the plain members and ends with WriteDBDataFromAttributes, which reads the
 * attributes and passes the lists to the setters. Each setter keeps the raw text and rebuilds what
 * is derived from it. Text that can't be parsed becomes a JSON null, which the readers treat as
 * having no members or items.
 */
#include "cards/model/RWCardModel.h"

#include "cards/model/JsonDictionary.h"
#include "engine/data/Log.h"

namespace {

Json ParseText(const std::string& text) { return TryParseJson(text).value_or(Json()); }

std::vector<std::string> ParseTexts(const std::string& text) {
  std::vector<std::string> texts;
  const Json list = ParseText(text);
  if (!list.is_array()) return texts;
  for (const Json& item : list) texts.push_back(item.is_string() ? item.get<std::string>() : JsonText(item));
  return texts;
}

std::string RawText(const Json& value) { return value.is_null() ? "" : JsonText(value); }

// Lists arrive as arrays, as objects keyed by position, or as texts that hold an array.
std::string ArrayText(const Json& value) {
  if (value.is_string()) return value.get<std::string>();
  if (!value.is_object()) return RawText(value);
  // The map orders by number, so key "10" comes after "2", which text order would reverse. For
  // keys with the same number, the first one met is kept.
  std::map<int, Json> byPosition;
  for (const auto& [key, item] : value.items()) byPosition.emplace(std::atoi(key.c_str()), item);
  Json list = Json::array();
  for (auto& [position, item] : byPosition) list.push_back(std::move(item));
  return JsonText(list);
}

// Wraps the first item in an object so that GetInt's lenient conversion applies to it: ["12"]
// gives 12. A missing or empty list gives 0.
int FirstInt(const Json* list) {
  if (!list || !list->is_array() || list->empty()) return 0;
  const Json first{{"value", list->front()}};
  return JsonDictionary(first).GetInt("value");
}

}  // namespace

RWCardModel RWCardModel::FromSyncArray(int id, const Json& array, int64_t maxTimestamp) {
  // The positions are read through names, so that a missing or odd value gives a default like anywhere else.
  constexpr std::array names = {"name",   "cid",        "status",     "ccid",          "",        "fuseReady",
                                "assets", "matchValue", "attributes", "collectionKey", "albumKey"};
  Json named = Json::object();
  // Position 4 has an empty name: it is not read, but keeps the later positions in place. Extra
  // positions are ignored, and missing ones get defaults.
  for (size_t i = 0; array.is_array() && i < std::min(array.size(), names.size()); i++)
    named[names[i]] = array[i];
  const JsonDictionary values(named);

  RWCardModel card;
  card.id = id;
  card.name = values.GetString("name");
  card.cid = values.GetInt("cid");
  card.status = values.GetInt("status");
  card.ccid = values.GetInt("ccid");
  card.SetFuseReady(RawText(named.value("fuseReady", Json())));
  card.assets = RawText(named.value("assets", Json()));
  const Json* strength = values.Find("matchValue");
  // Taken just from a real number; otherwise the default of 0 stays.
  if (strength && strength->is_number()) card.matchValue = strength->get<float>();
  card.attributes = RawText(named.value("attributes", Json()));
  card.collectionKey = values.GetString("collectionKey");
  card.albumKey = values.GetString("albumKey");
  card.modified = maxTimestamp;
  // Has to come after the assets are set, because SetComboString takes the combo's icon and title
  // from them.
  card.WriteDBDataFromAttributes();
  return card;
}

void RWCardModel::WriteDBDataFromAttributes() {
  if (attributes.empty()) {
    LogError("No Attributes for Card{}", name);
    return;
  }
  const Json object = ParseText(attributes);
  if (!object.is_object()) return;
  const JsonDictionary values(object);
  // Without the key the setter isn't called, so the list keeps its earlier content. The plain
  // members below are overwritten even then, with 0, false or an empty text.
  const auto list = [&](std::string_view key, void (RWCardModel::*set)(std::string)) {
    if (const Json* value = values.Find(key)) (this->*set)(ArrayText(*value));
  };

  code = values.GetString("code");
  rarity = values.GetInt("rarity_tier");
  acquireType = values.GetString("acquireType");
  abilityTitle = values.GetString("abilityTitle");
  power = values.GetInt("power");
  energy = values.GetInt("energy");
  abilityText = values.GetString("abilityPlaintextV2");
  // The older key serves just when the V2 text is missing or empty.
  if (abilityText.empty()) abilityText = values.GetString("abilityPlaintext");
  abilityFormatCentre = values.GetBool("abilityFormatCentre");
  formulaID = FirstInt(values.Find("formula_id"));
  list("ability", &RWCardModel::SetAbilityString);
  comboName = values.GetString("comboName");
  list("comboComponents", &RWCardModel::SetComboString);
  list("tags", &RWCardModel::SetTagString);
  cardRank = values.GetInt("card_rank");
  cardFamily = values.GetString("card_family");
}

void RWCardModel::SetAbilityString(std::string text) {
  abilityString = std::move(text);
  // Cleared before parsing, so unreadable text leaves no abilities instead of the previous ones.
  abilities.clear();
  const Json list = ParseText(abilityString);
  if (!list.is_array()) return;
  for (const Json& ability : list)
    if (ability.is_object()) abilities.emplace_back(ability);
  SortAbilitiesByEffect();
}

void RWCardModel::SetComboString(std::string text) {
  comboString = std::move(text);
  // Leaves comboTrigger untouched, so on a new card it remains without a value.
  if (comboString.empty()) return;
  comboTrigger = {ParseTexts(comboString), GetAsset("comboIcon"), GetAsset("comboTitle")};
}

void RWCardModel::SetTagString(std::string text) {
  tagString = std::move(text);
  if (!tagString.empty()) tags = ParseTexts(tagString);
}

void RWCardModel::SetFuseReady(std::string text) {
  fuseReady = std::move(text);
  const Json formulas = ParseText(fuseReady);
  // Just the first key is kept: {"7": …} gives "7". An empty result makes IsComponent false.
  componentFormulaID = formulas.is_object() && !formulas.empty() ? formulas.begin().key() : "";
}

std::string RWCardModel::GetAttribute(std::string_view key) const {
  // Parsed again at each call, so avoid calling this in tight loops. The local must stay, as
  // JsonDictionary refers to it. GetAsset works the same way.
  const Json object = ParseText(attributes);
  return JsonDictionary(object).GetString(key);
}

std::string RWCardModel::GetAsset(std::string_view key) const {
  const Json object = ParseText(assets);
  return JsonDictionary(object).GetString(key);
}

bool RWCardModel::AreAbilitiesPositionDependent() const {
  return std::ranges::any_of(abilities, &Ability::IsPositionDependent);
}

void RWCardModel::SortAbilitiesByEffect() {
  // The sort is stable, so abilities with the same effect keep the order in which they were
  // written.
  std::ranges::stable_sort(abilities, {}, &Ability::abilityEffect);
}
