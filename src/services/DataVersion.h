#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Json.h"

// A tidy value of the live database as it was at one moment. Versions share the members that didn't change: a
// new post costs no copy of thousands of others.
class DataVersion {
 public:
  struct Member {
    std::string key;
    Json value;
  };
  using MemberPtr = std::shared_ptr<const Member>;

  DataVersion() = default;
  explicit DataVersion(Json value);

  Json Whole() const { return At(""); }
  Json At(std::string_view path) const;  // null when there is nothing
  void Set(std::string_view path, Json value);
  std::vector<MemberPtr> Members() const;  // in key order, also those of a list

  // Calls `each` with the members that differ, side by side; null where one has none of that name.
  template <class Each>
  static void Compare(const DataVersion& before, const DataVersion& now, const Each& each);
  bool operator==(const DataVersion& other) const;

 private:
  Json plain;  // a list, or what has no members
  std::vector<MemberPtr> members;

  std::vector<MemberPtr>::const_iterator PlaceOf(std::string_view key) const;
  static bool Before(const MemberPtr& a, const MemberPtr& b);
};

template <class Each>
void DataVersion::Compare(const DataVersion& before, const DataVersion& now, const Each& each) {
  const auto olds = before.Members(), news = now.Members();
  const MemberPtr none;
  auto a = olds.begin(), b = news.begin();
  while (a != olds.end() || b != news.end()) {
    if (b == news.end() || (a != olds.end() && Before(*a, *b))) {
      each(*a++, none);
    } else if (a == olds.end() || Before(*b, *a)) {
      each(none, *b++);
    } else {
      if (*a != *b && (*a)->value != (*b)->value) each(*a, *b);
      ++a;
      ++b;
    }
  }
}
