#pragma once
#include <concepts>
#include <cstdint>
#include <limits>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"

// Records name their members once; that reads and writes JSON and maps table rows (Sql.h):
//
//   struct Deck {
//     int id = 0;
//     std::vector<Card> cards;
//     template <class V> void Members(V&& v) { v("id", id); v("cards", cards); }
//   };
//
//   auto deck = FromJson<Deck>(json);  Populate(deck, json);  Json json = ToJson(deck);
//
// Members can be numbers, bool, text, enums (as numbers), Json, records, and optionals, pointers, lists and
// maps of these. Reading leaves alone what is missing or null, ignores members that the record lacks, and
// takes "12" for 12; what can't be converted throws DataError ("Deck.cards[3].id: expected a number, got a
// list"). Writing leaves out empty optionals and pointers.

// How values meet what a record holds already. Lists are replaced in either case.
enum class ReadMode {
  Merge,    // nested records member by member, maps key by key
  Replace,  // nested records and maps start afresh
};

enum class MemberUse { Everywhere, JsonOnly, ColumnOnly };

// What is known of a member's type; there is one constant for each type.
struct ValueType {
  enum Column { Integer, Real, Text, Document };  // documents are stored as JSON text
  Column column;
  void (*read)(void* value, const Json& json, ReadMode mode);
  Json (*write)(const void* value);
};
template <class T>
extern const ValueType valueType;
extern const ValueType rawTextType;

struct Member {
  const char* name;
  void* value;
  const ValueType* type;
  MemberUse use = MemberUse::Everywhere;
  std::optional<ReadMode> mode = {};
};

namespace records {
template <class F>
struct ArgumentOf : ArgumentOf<decltype(&F::operator())> {};
template <class R, class F, class T>
struct ArgumentOf<R (F::*)(T) const> {
  using type = std::remove_cvref_t<T>;
};
template <class R, class F, class T>
struct ArgumentOf<R (F::*)(T)> {
  using type = std::remove_cvref_t<T>;
};
}  // namespace records

// What a record's `Members` function is given.
class MemberVisitor {
 public:
  template <class T>
  void operator()(const char* name, T& value, MemberUse use = MemberUse::Everywhere) {
    Visit({name, &value, &valueType<T>, use});
  }
  // Text that holds a JSON value as it stood in the JSON, and is written as that value.
  void Raw(const char* name, std::string& text, MemberUse use = MemberUse::Everywhere) {
    Visit({name, &text, &rawTextType, use});
  }
  // Merged or replaced whatever the mode of the reading.
  template <class T>
  void Merge(const char* name, T& value) {
    Visit({name, &value, &valueType<T>, MemberUse::Everywhere, ReadMode::Merge});
  }
  template <class T>
  void Replace(const char* name, T& value) {
    Visit({name, &value, &valueType<T>, MemberUse::Everywhere, ReadMode::Replace});
  }
  // A value handed to a function, which takes one parameter of the value's type. Only ever read, never a
  // column.
  template <class F>
  void Setter(const char* name, F&& set) {
    if (!reading) return;
    typename records::ArgumentOf<std::remove_cvref_t<F>>::type value{};
    if (Visit({name, &value, &valueType<decltype(value)>, MemberUse::JsonOnly})) set(std::move(value));
  }
  // Written from the member, read through the function.
  template <class T, class F>
  void Setter(const char* name, T& member, F&& set, MemberUse use = MemberUse::Everywhere) {
    VisitThrough(member, set, {name, &member, &valueType<T>, use});
  }
  template <class F>
  void RawSetter(const char* name, std::string& text, F&& set, MemberUse use = MemberUse::Everywhere) {
    VisitThrough(text, set, {name, &text, &rawTextType, use});
  }

 protected:
  explicit MemberVisitor(bool reading) : reading(reading) {}
  ~MemberVisitor() = default;
  // Returns whether a value was read.
  virtual bool Visit(const Member& member) = 0;

 private:
  const bool reading;

  template <class T, class F>
  void VisitThrough(T&, F&& set, Member member) {
    if (!reading) {
      Visit(member);
      return;
    }
    T value{};
    member.value = &value;
    if (Visit(member)) set(std::move(value));
  }
};

template <class T>
concept Record = requires(T& record, MemberVisitor& visitor) { record.Members(visitor); };

// The work behind the templates, compiled once.
namespace records {

using MembersFunction = void (*)(void* record, MemberVisitor& visitor);
void ReadMembers(void* record, MembersFunction members, const Json& json, ReadMode mode);
Json WriteMembers(const void* record, MembersFunction members);

// Empty for an empty text, which stands for "no value".
std::optional<int64_t> ReadInteger(const Json& json, int64_t least, int64_t greatest);
std::optional<double> ReadNumber(const Json& json);
std::optional<bool> ReadBool(const Json& json);
std::string ReadText(const Json& json);
int64_t ReadIntegerKey(const std::string& key);
double ShortestDouble(float value);

const Json::array_t& ListOf(const Json& json);
// Calls back for each entry; a list counts as an object whose keys are the places of its non-null elements.
void ReadEntries(const Json& json, void* map,
                 void (*read)(void* map, const std::string& key, const Json& value, ReadMode mode),
                 ReadMode mode);
[[noreturn]] void RethrowWithin(DataError& error, size_t index);

template <class T>
void VisitMembers(void* record, MemberVisitor& visitor) {
  static_cast<T*>(record)->Members(visitor);
}

template <class T>
concept Holder = requires(T& holder) {  // optionals and smart pointers
  holder.reset();
  *holder;
  static_cast<bool>(holder);
};
template <class T>
concept Map = requires { typename T::mapped_type; };
template <class T>
concept List = requires(T& list) {
  list.clear();
  list.insert(list.end(), typename T::value_type{});
};

// The name that error messages begin with; lists and maps go by their elements.
template <class T>
constexpr std::string_view TypeName() {
  if constexpr (Map<T>) {
    return TypeName<typename T::mapped_type>();
  } else if constexpr (List<T> && !std::is_same_v<T, std::string> && !std::is_same_v<T, Json>) {
    return TypeName<typename T::value_type>();
  } else {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    if (name.find('<') == name.npos && name.rfind("::") != name.npos)
      name.remove_prefix(name.rfind("::") + 2);
    return name;
  }
}

template <class K>
K ReadKey(const std::string& key) {
  if constexpr (std::is_same_v<K, std::string>) {
    return key;
  } else {
    return static_cast<K>(ReadIntegerKey(key));
  }
}
template <class K>
std::string WriteKey(const K& key) {
  if constexpr (std::is_same_v<K, std::string>) {
    return key;
  } else {
    return std::to_string(static_cast<int64_t>(key));
  }
}

template <class T>
void ReadValue(T& value, const Json& json, ReadMode mode) {
  if constexpr (std::is_same_v<T, Json>) {
    value = json;
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = ReadText(json);
  } else if constexpr (std::is_same_v<T, bool>) {
    if (const auto read = ReadBool(json)) value = *read;
  } else if constexpr (std::is_floating_point_v<T>) {
    if (const auto read = ReadNumber(json)) value = static_cast<T>(*read);
  } else if constexpr (std::is_enum_v<T>) {
    auto number = static_cast<std::underlying_type_t<T>>(value);
    ReadValue(number, json, mode);
    value = static_cast<T>(number);
  } else if constexpr (std::is_integral_v<T>) {
    constexpr int64_t greatest = std::in_range<int64_t>(std::numeric_limits<T>::max())
                                     ? static_cast<int64_t>(std::numeric_limits<T>::max())
                                     : std::numeric_limits<int64_t>::max();
    if (const auto read = ReadInteger(json, std::numeric_limits<T>::min(), greatest))
      value = static_cast<T>(*read);
  } else if constexpr (Record<T>) {
    if (mode == ReadMode::Replace) value = T{};
    ReadMembers(&value, &VisitMembers<T>, json, mode);
    if constexpr (requires { value.AfterJson(); }) value.AfterJson();
  } else if constexpr (Holder<T>) {
    using Held = std::remove_cvref_t<decltype(*value)>;
    if (value && mode == ReadMode::Merge) return ReadValue(*value, json, mode);
    Held held{};
    ReadValue(held, json, ReadMode::Merge);
    if constexpr (requires { typename T::element_type; }) {
      value = T(new Held(std::move(held)));
    } else {
      value = std::move(held);
    }
  } else if constexpr (Map<T>) {
    if (mode == ReadMode::Replace) value.clear();
    const auto readEntry = [](void* map, const std::string& key, const Json& entry, ReadMode entryMode) {
      auto& slot = (*static_cast<T*>(map))[ReadKey<typename T::key_type>(key)];
      if (!entry.is_null()) ReadValue(slot, entry, entryMode);
    };
    ReadEntries(json, &value, readEntry, mode);
  } else {
    static_assert(List<T>, "a member's type must be one that Records.h lists");
    const Json::array_t& elements = ListOf(json);
    T list;
    for (size_t i = 0; i < elements.size(); ++i) {
      typename T::value_type element{};
      try {
        if (!elements[i].is_null()) ReadValue(element, elements[i], ReadMode::Merge);
      } catch (DataError& error) {
        RethrowWithin(error, i);
      }
      list.insert(list.end(), std::move(element));
    }
    value = std::move(list);
  }
}

template <class T>
Json WriteValue(const T& value) {
  if constexpr (std::is_same_v<T, float>) {
    return ShortestDouble(value);
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<std::underlying_type_t<T>>(value);
  } else if constexpr (std::is_same_v<T, Json> || std::is_same_v<T, std::string> || std::is_arithmetic_v<T>) {
    return value;
  } else if constexpr (Record<T>) {
    return WriteMembers(&value, &VisitMembers<T>);
  } else if constexpr (Holder<T>) {
    return value ? WriteValue(*value) : Json();
  } else if constexpr (Map<T>) {
    Json object = Json::object();
    for (const auto& [key, entry] : value) AppendMember(object, WriteKey(key), WriteValue(entry));
    return object;
  } else {
    Json list = Json::array();
    for (const typename T::value_type& element : value) list.push_back(WriteValue(element));
    return list;
  }
}

template <class T>
constexpr ValueType::Column ColumnOf() {
  if constexpr (std::is_same_v<T, std::string>) {
    return ValueType::Text;
  } else if constexpr (std::is_floating_point_v<T>) {
    return ValueType::Real;
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    return ValueType::Integer;
  } else if constexpr (Holder<T>) {
    return ColumnOf<std::remove_cvref_t<decltype(*std::declval<T&>())>>();
  } else {
    return ValueType::Document;
  }
}

}  // namespace records

template <class T>
inline constexpr ValueType valueType{
    records::ColumnOf<T>(),
    [](void* value, const Json& json, ReadMode mode) {
      records::ReadValue(*static_cast<T*>(value), json, mode);
    },
    [](const void* value) { return records::WriteValue(*static_cast<const T*>(value)); }};

// Reads into what the record (or list, or map) holds already.
template <class T>
void Populate(T& value, const Json& json, ReadMode mode = ReadMode::Merge) {
  try {
    if constexpr (Record<T>) {
      records::ReadMembers(&value, &records::VisitMembers<T>, json, mode);
      if constexpr (requires { value.AfterJson(); }) value.AfterJson();
    } else {
      records::ReadValue(value, json, mode);
    }
  } catch (DataError& error) {
    error.Within(records::TypeName<T>());
    throw;
  }
}

// A record, list, map or plain value from JSON. A record's `AfterJson()`, if it has one, runs once it is
// read.
template <class T>
T FromJson(const Json& json) {
  T value{};
  if (!json.is_null()) Populate(value, json);
  return value;
}

template <class T>
Json ToJson(const T& value) {
  return records::WriteValue(value);
}

// One member of an object; the fallback when it is missing, null or not of that type.
template <class T>
T ValueOr(const Json& json, std::string_view name, T fallback) {
  const Json* member = FindMember(json, name);
  if (!member) return fallback;
  try {
    records::ReadValue(fallback, *member, ReadMode::Replace);
  } catch (const DataError&) {
  }
  return fallback;
}
inline std::string ValueOr(const Json& json, std::string_view name, const char* fallback) {
  return ValueOr(json, name, std::string(fallback));
}
