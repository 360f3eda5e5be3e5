#include "services/DataVersion.h"

#include <algorithm>

#include "services/DataValues.h"

DataVersion::DataVersion(Json value) {
  value = DataValues::Tidy(std::move(value));
  if (!value.is_object()) {
    plain = std::move(value);
    return;
  }
  members.reserve(value.size());
  for (auto& [key, member] : value.get_ref<Json::object_t&>())
    members.push_back(std::make_shared<const Member>(Member{key, std::move(member)}));
}

Json DataVersion::At(std::string_view path) const {
  if (members.empty()) return DataValues::At(plain, path);
  const std::string_view key = DataValues::TakeFirstKey(path);
  if (!key.empty()) {
    const auto place = PlaceOf(key);
    return place != members.end() && (*place)->key == key ? DataValues::At((*place)->value, path) : Json();
  }
  Json whole = Json::object();
  for (const MemberPtr& member : members) AppendMember(whole, member->key, member->value);
  return whole;
}

void DataVersion::Set(std::string_view path, Json value) {
  std::string_view rest = path;
  const std::string_view key = DataValues::TakeFirstKey(rest);
  if (key.empty()) {
    *this = DataVersion(std::move(value));
    return;
  }
  if (members.empty()) {
    DataValues::Set(plain, path, std::move(value));
    *this = DataVersion(std::move(plain));
    return;
  }
  const auto place = PlaceOf(key);
  const bool known = place != members.end() && (*place)->key == key;
  Json member = known ? (*place)->value : Json();
  DataValues::Set(member, rest, std::move(value));
  const auto next = known ? members.erase(place) : place;
  if (!member.is_null())
    members.insert(next, std::make_shared<const Member>(Member{std::string(key), std::move(member)}));
}

std::vector<DataVersion::MemberPtr> DataVersion::Members() const {
  if (!plain.is_array()) return members;
  std::vector<MemberPtr> elements;
  for (const auto& [key, element] : plain.items())
    if (!element.is_null()) elements.push_back(std::make_shared<const Member>(Member{key, element}));
  return elements;
}

bool DataVersion::operator==(const DataVersion& other) const {
  return plain == other.plain &&
         std::ranges::equal(members, other.members, [](const MemberPtr& a, const MemberPtr& b) {
           return a == b || (a->key == b->key && a->value == b->value);
         });
}

std::vector<DataVersion::MemberPtr>::const_iterator DataVersion::PlaceOf(std::string_view key) const {
  return std::ranges::lower_bound(members, key, &DataValues::KeyBefore,
                                  [](const MemberPtr& member) -> std::string_view { return member->key; });
}

bool DataVersion::Before(const MemberPtr& a, const MemberPtr& b) {
  return DataValues::KeyBefore(a->key, b->key);
}
