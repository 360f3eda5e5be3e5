/*
 * Moves records between memory and JSON, and reads single values leniently, since numbers and
 * truth values may arrive as text. ReadMembers and WriteMembers hand a visitor to the record's
 * members function; for each member it is shown, the visitor calls the read or write function of
 * that member's type. Failures are DataErrors, to which each level on the way out adds its part of
 * the place. For blank text, the readers of numbers and truth values return an empty optional
 * instead of throwing.
 */
#include "engine/data/Records.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/data/Unicode.h"

namespace records {
namespace {

// Quotes from a text, as its content tells what went wrong, but names just the kind of other
// values: "expected a number, got a list".
[[noreturn]] void Unexpected(const char* expected, const Json& json) {
  if (json.is_string()) {
    const auto& text = json.get_ref<const std::string&>();
    throw DataError(fmt::format("expected {}, got text \"{}\"", expected, Utf16Substring(text, 0, 40)));
  }
  throw DataError(fmt::format("expected {}, got {}", expected, JsonKind(json)));
}

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  // Drops one leading plus, so "+5" is converted as "5".
  if (text.starts_with('+')) text.remove_prefix(1);
  return ToNumber<T>(text);
}

// The value must be a string, and the view lasts only as long as that string does.
std::string_view TrimmedText(const Json& json) { return Trimmed(json.get_ref<const std::string&>()); }

class JsonReader : public MemberVisitor {
 public:
  JsonReader(const Json::object_t& object, ReadMode mode) : MemberVisitor(true), object(object), mode(mode) {}

  // Returns true once a value was read. For a missing or null member the record isn't touched, so
  // it keeps what it held before.
  bool Visit(const Member& member) override {
    if (member.use == MemberUse::ColumnOnly) return false;
    const Json* json = Find(member.name);
    if (!json || json->is_null()) return false;
    try {
      // A mode set for the member itself goes before the one for the whole record.
      member.type->read(member.value, *json, member.mode.value_or(mode));
    } catch (DataError& error) {
      error.Within(std::string(".") + member.name);
      throw;
    }
    return true;
  }

 private:
  const Json::object_t& object;
  const ReadMode mode;
  size_t next = 0;

  // Members mostly come in the order of their declaration, so the search goes on from the last one found.
  const Json* Find(std::string_view name) {
    for (size_t i = 0; i < object.size(); ++i) {
      // Wraps around at the end: with three members and `next` at 2, the places tried are 2, 0 and
      // 1. Members in the expected order take one comparison each; a missing one costs a full
      // round and leaves `next` alone.
      const size_t place = next + i < object.size() ? next + i : next + i - object.size();
      if (object.begin()[place].first != name) continue;
      next = place + 1;
      return &object.begin()[place].second;
    }
    return nullptr;
  }
};

class JsonWriter : public MemberVisitor {
 public:
  JsonWriter() : MemberVisitor(false) {}
  Json object = Json::object();

  bool Visit(const Member& member) override {
    if (member.use == MemberUse::ColumnOnly) return false;
    Json json;
    try {
      json = member.type->write(member.value);
    } catch (DataError& error) {
      error.Within(std::string(".") + member.name);
      throw;
    }
    // A null is left out, which JsonReader later treats like a missing member. Names aren't
    // checked for repeats here, so a record's members need different ones.
    if (!json.is_null()) AppendMember(object, member.name, std::move(json));
    return false;
  }
};

}  // namespace

void ReadMembers(void* record, MembersFunction members, const Json& json, ReadMode mode) {
  if (!json.is_object()) Unexpected("an object", json);
  JsonReader reader(json.get_ref<const Json::object_t&>(), mode);
  members(record, reader);
}

Json WriteMembers(const void* record, MembersFunction members) {
  JsonWriter writer;
  // The members function serves reading as well and so takes a record that can be changed; the
  // writer itself only reads from it.
  members(const_cast<void*>(record), writer);
  return std::move(writer.object);
}

// Tries whole numbers first, since a detour through double would lose digits beyond 2^53. What is
// left goes through ReadNumber, which also throws for lists, objects and null.
std::optional<int64_t> ReadInteger(const Json& json, int64_t least, int64_t greatest) {
  std::optional<int64_t> value;
  if (json.is_string() && TrimmedText(json).empty()) return std::nullopt;
  if (json.is_string()) value = ParseNumber<int64_t>(TrimmedText(json));
  if (json.is_boolean()) value = json.get<bool>();
  // Must come before the conversion below, where a number this large would turn negative.
  if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(std::numeric_limits<int64_t>::max())) {
    throw DataError(fmt::format("{} is out of range", json.get<uint64_t>()));
  }
  if (json.is_number_integer()) value = json.get<int64_t>();
  if (!value) {  // 3.0 and "3.0" are whole numbers too
    // Never empty here, because blank text has returned above.
    const auto number = ReadNumber(json);
    if (*number != std::trunc(*number))
      throw DataError(fmt::format("expected a whole number, got {}", *number));
    // Stays a little below 2^63, about 9.22e18, so that the cast is defined. Infinity passes the
    // check for whole numbers and is stopped here.
    if (!(std::abs(*number) < 9.2e18)) throw DataError(fmt::format("{} is out of range", *number));
    value = static_cast<int64_t>(*number);
  }
  if (*value < least || *value > greatest) throw DataError(fmt::format("{} is out of range", *value));
  return value;
}

std::optional<double> ReadNumber(const Json& json) {
  if (json.is_number()) return json.get<double>();
  // true counts as 1 and false as 0.
  if (json.is_boolean()) return json.get<bool>();
  if (!json.is_string()) Unexpected("a number", json);
  if (TrimmedText(json).empty()) return std::nullopt;
  const auto value = ParseNumber<double>(TrimmedText(json));
  if (!value) Unexpected("a number", json);
  return value;
}

std::optional<bool> ReadBool(const Json& json) {
  if (json.is_boolean()) return json.get<bool>();
  // Any number but 0 is true, while of texts just the four below are accepted.
  if (json.is_number()) return json.get<double>() != 0;
  if (!json.is_string()) Unexpected("true or false", json);
  const std::string text = ToLower(TrimmedText(json));
  if (text.empty()) return std::nullopt;
  if (text == "true" || text == "1") return true;
  if (text == "false" || text == "0") return false;
  Unexpected("true or false", json);
}

// Text is kept as it is, blanks included. Numbers, truth values and null become their JSON
// spelling, so 12 gives "12" and null gives "null".
std::string ReadText(const Json& json) {
  if (json.is_string()) return json.get_ref<const std::string&>();
  if (json.is_structured()) Unexpected("text", json);
  return JsonText(json);
}

int64_t ReadIntegerKey(const std::string& key) {
  if (const auto value = ParseNumber<int64_t>(key)) return *value;
  throw DataError("expected a number as key");
}

// Takes a detour through text: the fewest digits that still give the same float are read again as
// a double. Infinity and NaN return early and skip it.
double ShortestDouble(float value) {
  if (!std::isfinite(value)) return value;
  return *ParseNumber<double>(fmt::format("{}", value));  // 0.1f becomes 0.1, not 0.10000000149
}

// The reference points into `json` and mustn't outlive it.
const Json::array_t& ListOf(const Json& json) {
  if (!json.is_array()) Unexpected("a list", json);
  return json.get_ref<const Json::array_t&>();
}

void ReadEntries(const Json& json, void* map,
                 void (*read)(void* map, const std::string& key, const Json& value, ReadMode mode),
                 ReadMode mode) {
  const auto readEntry = [&](const std::string& key, const Json& value) {
    try {
      read(map, key, value, mode);
    } catch (DataError& error) {
      error.Within("." + key);
      throw;
    }
  };
  // The realtime database turns objects with the keys 0, 1, 2... into lists.
  if (json.is_array()) {
    for (size_t i = 0; i < json.size(); ++i) {
      // In such a list a null marks a key that doesn't exist: [null, 5] gives just the entry "1".
      // Nulls in an object are passed on to `read`.
      if (!json[i].is_null()) readEntry(std::to_string(i), json[i]);
    }
    return;
  }
  if (!json.is_object()) Unexpected("an object", json);
  for (const auto& [key, value] : json.get_ref<const Json::object_t&>()) readEntry(key, value);
}

// Call it only from a handler that caught `error` by reference: the bare throw passes on the
// exception being handled, and without one it ends the program.
void RethrowWithin(DataError& error, size_t index) {
  error.Within(fmt::format("[{}]", index));
  throw;
}

}  // namespace records

// For a string that holds JSON itself. Reading stores the value's compact text, and writing parses
// it, so it appears as a nested value and not as a quoted text. Text that isn't JSON makes writing
// throw.
const ValueType rawTextType{
    ValueType::Text,
    [](void* value, const Json& json, ReadMode) { *static_cast<std::string*>(value) = JsonText(json); },
    [](const void* value) {
      const auto& text = *static_cast<const std::string*>(value);
      // Empty text becomes null, so WriteMembers leaves the member out.
      return text.empty() ? Json() : ParseJson(text);
    }};
