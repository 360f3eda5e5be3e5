#pragma once
#include "cards/model/JsonDictionary.h"
#include "engine/data/Records.h"

// The small records that lie beside the cards in the card database.

// An edition of cards, with the images of its front and back.
struct RWEdition {
  static constexpr const char* primaryKey = "key";
  std::string key, assets, front, back, name;

  std::string GetAsset(std::string_view asset) const {
    const Json json = TryParseJson(assets).value_or(Json());
    return JsonDictionary(json).GetString(asset);
  }
  template <class V>
  void Members(V&& v) {
    v("key", key);
    v.Raw("assets", assets);
    v("front", front);
    v("back", back);
    v("name", name);
  }
};

struct RWTemplate {
  static constexpr const char* primaryKey = "key";
  std::string key, data;
  template <class V>
  void Members(V&& v) {
    v("key", key);
    v("data", data);
  }
};

// Told while something loads. The category is an album's id.
struct TQLoadingFact {
  std::string text, category;
  int64_t modified = 0;
  template <class V>
  void Members(V&& v) {
    v("text", text);
    v("category", category);
    v("modified", modified);
  }
};

struct TQGameTip {
  std::string text;
  int category = 0;  // 0 for everybody, 1 about leagues
  std::string title;
  template <class V>
  void Members(V&& v) {
    v("text", text);
    v("category", category);
    v("title", title);
  }
};

struct TQPlayerAsset {
  static constexpr const char* primaryKey = "ID";
  std::string ID, type;
  int currency = 0;
  std::string filekey;
  template <class V>
  void Members(V&& v) {
    v("ID", ID);
    v("type", type);
    v("currency", currency);
    v("filekey", filekey);
  }
};

struct TQTaunt {
  static constexpr const char* primaryKey = "ID";
  std::string ID, type, category;
  int usage = 0, currency = 0;
  std::string filekey;
  std::string tauntText;  // the English one
  std::string text;       // JSON object text: language to text

  void SetText(std::string value) {
    text = std::move(value);
    if (!text.empty()) tauntText = GetAttribute("en");
  }
  std::string GetAttribute(std::string_view language) const {
    const Json json = TryParseJson(text).value_or(Json());
    return JsonDictionary(json).GetString(language);
  }
  template <class V>
  void Members(V&& v) {
    v("ID", ID);
    v("type", type);
    v("category", category);
    v("usage", usage);
    v("currency", currency);
    v("filekey", filekey);
    v("tauntText", tauntText, MemberUse::JsonOnly);
    v.RawSetter("text", text, [this](std::string value) { SetText(std::move(value)); });
  }
};
