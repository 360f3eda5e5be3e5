#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/Json.h"

// Values of the live database, as trees: no nulls or empty objects inside, members in key order.
namespace DataValues {

// Whole numbers first, by value, then texts.
bool KeyBefore(std::string_view a, std::string_view b);

// Takes it off the path; empty at its end.
std::string_view TakeFirstKey(std::string_view& path);

Json Tidy(Json value);
// Null when there is nothing.
Json At(const Json& tree, std::string_view path);
// Null removes.
void Set(Json& tree, std::string_view path, Json value);
// Fills in {".sv": "timestamp"} and {".sv": {"increment": 1}}. `present` is what the value replaces.
Json Resolve(const Json& value, const Json& present, int64_t now);

// The path below `ancestor`, or null when it lies elsewhere.
const char* Below(const std::string& ancestor, const std::string& path);

}  // namespace DataValues
