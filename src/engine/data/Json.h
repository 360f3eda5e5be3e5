#pragma once
#include <exception>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>

// JSON values whose objects keep the order of their members.
using Json = nlohmann::ordered_json;

// Data from outside that can't be used: says where ("RWDeck.cards[3].id") and why.
class DataError : public std::exception {
 public:
  explicit DataError(std::string reason, std::string place = {});
  // Puts the place of the failure inside a larger one, as the error travels outwards.
  void Within(std::string_view outer);
  const char* what() const noexcept override { return message.c_str(); }

 private:
  std::string place;
  std::string reason;
  std::string message;
};

// Throws DataError with line and column. Fast for objects with many thousand members.
Json ParseJson(std::string_view text);
// Empty instead of an error, for text that may well not be JSON.
std::optional<Json> TryParseJson(std::string_view text);
// Compact text. Bytes that are no UTF-8 are replaced, so this never fails.
std::string JsonText(const Json& json);

// The member of an object; null when it is missing, holds null, or `json` is no object.
const Json* FindMember(const Json& json, std::string_view name);
// Adds a member that the object doesn't hold yet, without looking for it first.
void AppendMember(Json& object, std::string name, Json value);
// "a number", "a list": how error messages name what was found.
const char* JsonKind(const Json& json);
