#pragma once
#include <cstdint>
#include <string>

#include "engine/data/Records.h"

class Texts;

// A quest or an achievement, as the content files have it. It counts what players report or, with a
// `measure`, what the operator knows by itself:
//
//   {"code": "DQ_SEA", "name": "Into the blue", "description": "Play 8 ocean cards", "threshold": 8,
//    "action": "playCard", "where": {"album": "SEA"}}
//
// Each member of `where` leads to a detail of what was done, through lists as well ("deck.rarity"), and says
// what it is to be: a value, or {"least": 3}, or {"most": 3}. With `sum` the details' own numbers are counted
// instead of the details.
struct TaskRule {
  std::string code, name, description;  // texts are localisation keys without "LK_"
  int64_t threshold = 1;
  std::string picture;  // its file key
  std::string page;     // of the game on which it is done
  std::string action;
  Json where = Json::object();
  std::string sum;
  std::string measure;

  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("name", name);
    v("description", description);
    v("threshold", threshold);
    v("picture", picture);
    v("page", page);
    v("action", action);
    v("where", where);
    v("sum", sum);
    v("measure", measure);
  }

  // How far a report brings it.
  int64_t Count(const Json& report) const;
  // What the game shows of it, in the player's language.
  Json Describe(int64_t progress, const Texts& texts, const std::string& locale) const;
  // The same for the banner that says how far it has come; `type` is its section or "achievement".
  Json Update(int64_t progress, const char* type, const Texts& texts, const std::string& locale) const;
};

// What the game has to report for these rules: {"action", "conditionKeys"} each.
Json TriggersOf(const std::vector<const TaskRule*>& rules);
