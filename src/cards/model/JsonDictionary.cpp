/*
 * Converts members of a JSON object to plain types. Each getter goes through Find: a missing
 * member gives the fallback, while a JSON null gives 0, false or an empty text. The object is held
 * by reference and must outlive the reader.
 */
#include "cards/model/JsonDictionary.h"

#include "engine/data/Unicode.h"

namespace {

std::optional<int> ParseInt(std::string_view text) {
  text = Trimmed(text);
  if (text.starts_with('+')) text.remove_prefix(1);
  return ToNumber(text);
}

int ToInt(double number) {
  // Written as a negation so that NaN, which fails both comparisons, also gives 0. Casting such a
  // value or one out of range would be undefined behaviour.
  if (!(number >= INT32_MIN && number <= INT32_MAX)) return 0;
  return static_cast<int>(std::nearbyint(number));
}

}  // namespace

JsonDictionary::JsonDictionary(const Json& object) : object(object) {}

const Json* JsonDictionary::Find(std::string_view key) const {
  if (!object.is_object()) return nullptr;
  const auto found = object.find(key);
  return found == object.end() ? nullptr : &*found;  // also a null, which is not the same as a missing member
}

int JsonDictionary::GetInt(std::string_view key, int fallback) const {
  const Json* value = Find(key);
  if (!value) return fallback;
  if (value->is_string()) return ParseInt(value->get_ref<const std::string&>()).value_or(fallback);
  if (value->is_boolean()) return value->get<bool>();
  return value->is_number() ? ToInt(value->get<double>()) : 0;
}

bool JsonDictionary::GetBool(std::string_view key, bool fallback) const {
  const Json* value = Find(key);
  if (!value) return fallback;
  // A text counts by its number: "1" is true, "0" is false.
  if (value->is_string()) return ParseInt(value->get_ref<const std::string&>()).value_or(0) != 0;
  if (value->is_boolean()) return value->get<bool>();
  return value->is_number() && value->get<double>() != 0;
}

std::string JsonDictionary::GetString(std::string_view key, std::string_view fallback) const {
  const Json* value = Find(key);
  if (!value) return std::string(fallback);
  if (value->is_null()) return "";
  if (!value->is_string()) return JsonText(*value);
  const auto& text = value->get_ref<const std::string&>();
  // An empty text takes the fallback, unlike the null above.
  return text.empty() ? std::string(fallback) : text;
}
