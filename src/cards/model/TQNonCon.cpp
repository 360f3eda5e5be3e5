/*
 * Keeps a cosmetic's JSON texts and fills plain members from them. The present value is passed as
 * the fallback, so a key that is missing from the JSON doesn't erase it.
 */
#include "cards/model/TQNonCon.h"

#include "cards/model/JsonDictionary.h"

void TQNonCon::SetAssets(std::string value) {
  assets = std::move(value);
  if (assets.empty()) return;
  assetsDictionary = TryParseJson(assets).value_or(Json());
  filekey = JsonDictionary(assetsDictionary).GetString("img", filekey);
}

void TQNonCon::SetAttributes(std::string value) {
  attributes = std::move(value);
  if (attributes.empty()) return;
  attributeDictionary = TryParseJson(attributes).value_or(Json());
  const JsonDictionary values(attributeDictionary);
  tauntType = values.GetString("type", tauntType);
  category = values.GetString("category", category);
  usage = values.GetInt("usage", usage);
  // Reads attributeDictionary, so it must follow the parsing above.
  text = GetDictionaryFromObject("text");
  // Takes the first entry, whatever its language.
  if (!text.empty()) tauntText = text.begin()->second;
}

OrderedMap<std::string, std::string> TQNonCon::GetDictionaryFromObject(std::string_view name) const {
  return ValueOr(attributeDictionary, name, OrderedMap<std::string, std::string>());
}
