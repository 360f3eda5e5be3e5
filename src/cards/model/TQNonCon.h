#pragma once
#include "engine/data/Records.h"

// A cosmetic: an avatar, background, card back, deck sleeve or taunt.
struct TQNonCon {
  static constexpr const char* primaryKey = "key";

  std::string key;
  int id = 0;
  std::string filekey;
  int64_t modified = 0;
  std::string tauntText;
  std::string type;       // "avatar", "background", "card_back", "deck_sleeve" or "taunt"
  std::string tauntType;  // "text" or "emote"
  std::string category;   // "Classic" is everybody's
  int usage = 0;
  bool is_standard = false;
  std::string assets;      // JSON object text; "img" also becomes the filekey
  std::string attributes;  // JSON object text, from which the members above are filled

  // Derived.
  Json assetsDictionary;
  Json attributeDictionary;
  OrderedMap<std::string, std::string> text;

  void SetAssets(std::string value);
  void SetAttributes(std::string value);
  // An object of texts among the attributes; empty when missing.
  OrderedMap<std::string, std::string> GetDictionaryFromObject(std::string_view name) const;

  template <class V>
  void Members(V&& v) {
    v("key", key);
    v("id", id);
    v("filekey", filekey);
    v("modified", modified);
    v("tauntText", tauntText);
    v("type", type);
    v("tauntType", tauntType);
    v("category", category);
    v("usage", usage);
    v("is_standard", is_standard);
    v.RawSetter("assets", assets, [this](std::string value) { SetAssets(std::move(value)); });
    v.RawSetter("attributes", attributes, [this](std::string value) { SetAttributes(std::move(value)); });
  }
};
