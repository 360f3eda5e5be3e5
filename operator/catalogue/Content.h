#pragma once
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"

// The content as it stands in the files; see operator/content/README.md.

struct ContentAlbum {
  int id = 0;
  std::string code, name, colour, description;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("code", code);
    v("name", name);
    v("colour", colour);
    v("description", description);
  }
};

struct ContentCollection {
  int id = 0;
  std::string code, name, album, landscape, description;
  int year = 0;
  Json cards;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("code", code);
    v("name", name);
    v("album", album);
    v("landscape", landscape);
    v("year", year);
    v("description", description);
    v("cards", cards);
  }
};

struct ContentAbility {
  std::string title, text;
  Json effects = Json::array();
  template <class V>
  void Members(V&& v) {
    v("title", title);
    v("text", text);
    v("effects", effects);
  }
};

struct ContentCard {
  int id = 0;
  std::string code, name, rarity;
  int power = 0, energy = 0;
  std::vector<std::string> tags;
  std::string landscape, fact;
  std::string acquire = "normal";
  std::string family;
  int rank = 0;
  bool withdrawn = false;
  Json ability;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("code", code);
    v("name", name);
    v("rarity", rarity);
    v("power", power);
    v("energy", energy);
    v("tags", tags);
    v("landscape", landscape);
    v("fact", fact);
    v("acquire", acquire);
    v("family", family);
    v("rank", rank);
    v("withdrawn", withdrawn);
    v("ability", ability);
  }
};

struct ContentCombo {
  std::string name;
  std::vector<std::string> cards;
  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("cards", cards);
  }
};

struct ContentFormula {
  int id = 0;
  std::string makes;
  OrderedMap<std::string, int> from;  // card code -> copies
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("makes", makes);
    v("from", from);
  }
};

struct ContentCosmetic {
  int id = 0;
  std::string key, type, name, category, taunt, text;
  int level = 0;                  // from which on a player has it; 0: not by level
  std::string product;            // of the shop, which holds it
  std::string landscape, colour;  // of its picture
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("key", key);
    v("type", type);
    v("name", name);
    v("category", category);
    v("taunt", taunt);
    v("text", text);
    v("level", level);
    v("product", product);
    v("landscape", landscape);
    v("colour", colour);
  }
};

struct ContentFact {
  std::string text, category;
  template <class V>
  void Members(V&& v) {
    v("text", text);
    v("category", category);
  }
};

struct ContentTip {
  std::string title, text;
  int category = 0;
  template <class V>
  void Members(V&& v) {
    v("title", title);
    v("text", text);
    v("category", category);
  }
};
