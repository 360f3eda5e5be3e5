#pragma once
#include <string>
#include <string_view>
#include <vector>

// The place of a value in the realtime database: "cust_profiles/1001/onlineV2".
class DataPath {
 public:
  DataPath() = default;
  // Refuses keys that are too long or hold a control character or one of . $ # [ ]
  explicit DataPath(std::string_view text);

  std::string Text() const;
  // The form kept in the store: parts joined by the lowest character, so that rows are in key order and
  // everything below a place is one range.
  std::string StoreKey() const;
  static constexpr char separator = '\1';

  DataPath Child(std::string_view path) const;
  DataPath First(size_t count) const;
  // The part of this path after its first `count` keys.
  DataPath After(size_t count) const;
  bool Contains(const DataPath& other) const;

  size_t Size() const { return keys.size(); }
  bool IsRoot() const { return keys.empty(); }
  const std::string& operator[](size_t index) const { return keys[index]; }
  // In the order of the store's keys.
  auto operator<=>(const DataPath&) const = default;

  static void CheckKey(std::string_view key);

 private:
  std::vector<std::string> keys;
};
