/*
 * Turns text into JSON values and back, and carries the errors of data that can't be used. Both
 * parse functions let the library's parser report what it reads to a JsonBuilder, which keeps a
 * stack of the open objects and lists and hands each finished value to the level around it. One
 * reports a failure as a DataError, the other as an empty optional. The helpers after them work on
 * finished values, and a DataError collects its place piece by piece as it travels outwards.
 */
#include "engine/data/Json.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace {

// Bounds the stack of open levels: the 501st object or list inside one another ends the parse with
// an error.
constexpr size_t deepestNesting = 500;

// Builds the value while the text is read. The library's own builder looks through all earlier members for
// each new one, which takes seconds for a table of 20,000 cards; this one checks for repeats once an object.
class JsonBuilder : public nlohmann::json_sax<Json> {
 public:
  Json root;
  std::string error;

  bool null() override { return Add(nullptr); }
  bool boolean(bool value) override { return Add(value); }
  bool number_integer(number_integer_t value) override { return Add(value); }
  bool number_unsigned(number_unsigned_t value) override { return Add(value); }
  bool number_float(number_float_t value, const string_t&) override { return Add(value); }
  bool string(string_t& value) override { return Add(std::move(value)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(Json::object()); }
  bool start_array(size_t) override { return Open(Json::array()); }
  bool end_array() override { return Close(); }
  bool key(string_t& value) override {
    // The name waits here until its value is complete, as whole levels may open and close in
    // between.
    open.back().name = std::move(value);
    return true;
  }
  bool end_object() override {
    // Members were appended unchecked, so repeats are sorted out once, before the object moves
    // into its parent.
    KeepLastOfRepeated(open.back().value.get_ref<Json::object_t&>());
    return Close();
  }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& exception) override {
    error = exception.what();
    // "[json.exception.parse_error.101] parse error at line 1, column 2: ..." without the library's code.
    if (const size_t end = error.find("] "); error.starts_with('[') && end != std::string::npos) {
      error.erase(0, end + 2);
    }
    return false;
  }

 private:
  struct Level {
    Json value;
    std::string name;  // of the member that is being read
  };
  std::vector<Level> open;

  // With no level open, the value is the whole document. Otherwise it goes to the end of the
  // innermost list or, under the name read last, of the innermost object.
  bool Add(Json value) {
    if (open.empty()) {
      root = std::move(value);
    } else if (Level& level = open.back(); level.value.is_array()) {
      level.value.get_ref<Json::array_t&>().push_back(std::move(value));
    } else {
      AppendMember(level.value, std::move(level.name), std::move(value));
    }
    return true;
  }
  bool Open(Json value) {
    if (open.size() == deepestNesting) {
      // The parser just stops on false and doesn't call parse_error, so the reason has to be set
      // here.
      error = "values nested too deep";
      return false;
    }
    open.push_back({std::move(value), {}});
    return true;
  }
  bool Close() {
    // The level must be gone before Add runs, because Add takes the last open level for the
    // parent.
    Json value = std::move(open.back().value);
    open.pop_back();
    return Add(std::move(value));
  }

  // A repeated member keeps its first place and its last value.
  static void KeepLastOfRepeated(Json::object_t& object) {
    constexpr size_t few = 16;  // comparing those is quicker than a set
    std::unordered_set<std::string_view> names;
    const auto isNew = [&](auto& member) {
      if (object.size() > few) return names.insert(member.first).second;
      // Members lie side by side in memory, so the member's own address marks the end of those
      // before it.
      return std::none_of(object.data(), &member, [&](auto& before) { return before.first == member.first; });
    };
    if (std::ranges::all_of(object, isNew)) return;
    Json::object_t unique;
    // The keys are views of the names in the old object, so those names are copied below and not
    // moved. For {"a":1,"b":2,"a":3}, the second "a" finds place 0 and the result is
    // {"a":3,"b":2}.
    std::unordered_map<std::string_view, size_t> places;
    for (auto& [name, value] : object) {
      const auto [place, isFirst] = places.try_emplace(name, unique.size());
      if (isFirst) {
        unique.Json::object_t::Container::emplace_back(name, std::move(value));
      } else {
        unique.data()[place->second].second = std::move(value);
      }
    }
    object = std::move(unique);
  }
};

}  // namespace

DataError::DataError(std::string reason, std::string place)
    : place(std::move(place)), reason(std::move(reason)) {
  Within("");
}

void DataError::Within(std::string_view outer) {
  // Each caller puts its part in front: ".id" becomes "[3].id". The message is rebuilt, so a
  // pointer taken from what() before doesn't last.
  place.insert(0, outer);
  message = place.empty() ? reason : place + ": " + reason;
}

Json ParseJson(std::string_view text) {
  JsonBuilder builder;
  // Anything but blanks after the value is an error too.
  if (!Json::sax_parse(text, &builder)) throw DataError(builder.error);
  return std::move(builder.root);
}

std::optional<Json> TryParseJson(std::string_view text) {
  JsonBuilder builder;
  if (!Json::sax_parse(text, &builder)) return std::nullopt;
  return std::move(builder.root);
}

std::string JsonText(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

const Json* FindMember(const Json& json, std::string_view name) {
  if (!json.is_object()) return nullptr;
  // Looks at one member after another, and the first with the name decides, even when it holds
  // null.
  for (const auto& [key, value] : json.get_ref<const Json::object_t&>()) {
    if (key == name) return value.is_null() ? nullptr : &value;
  }
  return nullptr;
}

void AppendMember(Json& object, std::string name, Json value) {
  if (object.is_null()) object = Json::object();
  // The container's own function skips the search for an equal name. A second member of the same
  // name would stay hidden from FindMember.
  object.get_ref<Json::object_t&>().Json::object_t::Container::emplace_back(std::move(name),
                                                                            std::move(value));
}

const char* JsonKind(const Json& json) {
  switch (json.type()) {
    case Json::value_t::null:
      return "null";
    case Json::value_t::boolean:
      return "true or false";
    case Json::value_t::string:
      return "text";
    case Json::value_t::array:
      return "a list";
    case Json::value_t::object:
      return "an object";
    // Signed, unsigned and floating-point numbers are separate types and all end up here.
    default:
      return "a number";
  }
}
