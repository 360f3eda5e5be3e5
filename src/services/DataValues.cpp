#include "services/DataValues.h"

#include <algorithm>
#include <optional>

#include "engine/data/Unicode.h"

namespace {

std::optional<int64_t> NumberOf(std::string_view key) {
  const auto number = ToNumber<int64_t>(key);
  const bool isIndex =
      number && (key.size() == 1 || key.front() != '0') && *number >= 0 && *number <= INT32_MAX;
  return isIndex ? number : std::nullopt;
}

// As the operator sends it: thousands of members needn't be put in order again.
bool IsTidy(const Json& value) {
  if (!value.is_structured()) return true;
  if (value.empty()) return false;
  if (value.is_array()) return std::ranges::all_of(value, IsTidy);
  const std::string* last = nullptr;
  for (const auto& [key, member] : value.get_ref<const Json::object_t&>()) {
    if (member.is_null() || !IsTidy(member) || (last && !DataValues::KeyBefore(*last, key))) return false;
    last = &key;
  }
  return true;
}

void ListToObject(Json& value) {
  Json object = Json::object();
  for (size_t i = 0; i < value.size(); ++i) {
    if (!value[i].is_null()) AppendMember(object, std::to_string(i), std::move(value[i]));
  }
  value = std::move(object);
}

}  // namespace

bool DataValues::KeyBefore(std::string_view a, std::string_view b) {
  const auto numberA = NumberOf(a), numberB = NumberOf(b);
  if (numberA && numberB) return *numberA < *numberB;
  if (numberA || numberB) return numberA.has_value();
  return a < b;
}

std::string_view DataValues::TakeFirstKey(std::string_view& path) {
  while (path.starts_with('/')) path.remove_prefix(1);
  const std::string_view key = path.substr(0, path.find('/'));
  path.remove_prefix(key.size());
  while (path.starts_with('/')) path.remove_prefix(1);
  return key;
}

Json DataValues::Tidy(Json value) {
  if (IsTidy(value)) return value;
  if (value.is_array()) {
    Json list = Json::array();
    for (const Json& element : value) list.push_back(Tidy(element));
    return list.empty() ? Json() : list;
  }
  if (!value.is_object()) return value;
  std::vector<std::pair<std::string, Json>> members;
  for (const auto& [key, member] : value.items()) {
    if (Json tidy = Tidy(member); !tidy.is_null()) members.emplace_back(key, std::move(tidy));
  }
  if (members.empty()) return {};
  std::sort(members.begin(), members.end(),
            [](const auto& a, const auto& b) { return KeyBefore(a.first, b.first); });
  Json object = Json::object();
  for (auto& [key, member] : members) AppendMember(object, std::move(key), std::move(member));
  return object;
}

Json DataValues::At(const Json& tree, std::string_view path) {
  const Json* value = &tree;
  for (std::string_view key = TakeFirstKey(path); !key.empty(); key = TakeFirstKey(path)) {
    if (value->is_array()) {
      const auto index = NumberOf(key);
      if (!index || static_cast<size_t>(*index) >= value->size()) return {};
      value = &(*value)[static_cast<size_t>(*index)];
    } else if (!(value = FindMember(*value, key))) {
      return {};
    }
  }
  return *value;
}

void DataValues::Set(Json& tree, std::string_view path, Json value) {
  const std::string_view key = TakeFirstKey(path);
  if (key.empty()) {
    tree = Tidy(std::move(value));
    return;
  }
  if (tree.is_array()) ListToObject(tree);
  if (!tree.is_object()) {
    if (value.is_null()) return;
    tree = Json::object();
  }
  auto& members = tree.get_ref<Json::object_t&>();
  const auto found =
      std::find_if(members.begin(), members.end(), [&](const auto& member) { return member.first == key; });
  Json child = found == members.end() ? Json() : std::move(found->second);
  Set(child, path, std::move(value));
  if (found != members.end() && !child.is_null()) {
    found->second = std::move(child);
  } else if (found != members.end()) {
    members.erase(found);
  } else if (!child.is_null() && (members.empty() || KeyBefore(members.back().first, key))) {
    AppendMember(tree, std::string(key), std::move(child));
  } else if (!child.is_null()) {
    Json::object_t sorted;  // the keys are constant, so the members can't be moved up in place
    bool placed = false;
    for (auto& member : members) {
      if (!placed && KeyBefore(key, member.first)) {
        sorted.emplace_back(std::string(key), std::move(child));
        placed = true;
      }
      sorted.emplace_back(member.first, std::move(member.second));
    }
    if (!placed) sorted.emplace_back(std::string(key), std::move(child));
    members.swap(sorted);
  }
  if (members.empty()) tree = nullptr;
}

Json DataValues::Resolve(const Json& value, const Json& present, int64_t now) {
  if (const Json* marker = FindMember(value, ".sv")) {
    if (const Json* step = FindMember(*marker, "increment")) {
      if (!present.is_number()) return *step;
      return present.is_number_float() || step->is_number_float()
                 ? Json(present.get<double>() + step->get<double>())
                 : Json(present.get<int64_t>() + step->get<int64_t>());
    }
    return now;
  }
  if (!value.is_object()) return value;
  Json resolved = Json::object();
  for (const auto& [key, member] : value.items())
    AppendMember(resolved, key, Resolve(member, At(present, key), now));
  return resolved;
}

const char* DataValues::Below(const std::string& ancestor, const std::string& path) {
  if (ancestor.empty()) return path.c_str();
  if (!path.starts_with(ancestor)) return nullptr;
  if (path.size() == ancestor.size()) return path.c_str() + path.size();
  return path[ancestor.size()] == '/' ? path.c_str() + ancestor.size() + 1 : nullptr;
}
