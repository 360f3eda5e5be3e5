#pragma once
#include "engine/data/Json.h"

// Reads the members of a JSON object leniently: numbers may arrive as decimal texts, nulls and members of
// another type give a plain value instead of an error.
class JsonDictionary {
 public:
  explicit JsonDictionary(const Json& object);

  bool Has(std::string_view key) const { return Find(key) != nullptr; }
  const Json* Find(std::string_view key) const;

  int GetInt(std::string_view key, int fallback = 0) const;
  bool GetBool(std::string_view key, bool fallback = false) const;
  std::string GetString(std::string_view key, std::string_view fallback = "") const;

 private:
  const Json& object;
};
