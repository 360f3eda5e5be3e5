#include "operator/database/DataPath.h"

#include <algorithm>

#include "operator/Message.h"

namespace {
constexpr size_t longestKey = 768;
constexpr size_t deepest = 32;
}  // namespace

DataPath::DataPath(std::string_view text) {
  while (!text.empty()) {
    const size_t end = std::min(text.find('/'), text.size());
    if (end > 0) {
      CheckKey(text.substr(0, end));
      keys.emplace_back(text.substr(0, end));
    }
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  if (keys.size() > deepest) throw BadRequest("The path is too deep");
}

void DataPath::CheckKey(std::string_view key) {
  const auto forbidden = [](unsigned char c) {
    return c < 32 || c == 127 ||
           std::string_view(".$#[]/").find(static_cast<char>(c)) != std::string_view::npos;
  };
  if (key.empty() || key.size() > longestKey || std::any_of(key.begin(), key.end(), forbidden))
    throw BadRequest("\"" + std::string(key.substr(0, 40)) + "\" can't be a key");
}

std::string DataPath::Text() const {
  std::string text;
  for (const std::string& key : keys) text += (text.empty() ? "" : "/") + key;
  return text;
}

std::string DataPath::StoreKey() const {
  std::string text;
  for (const std::string& key : keys) {
    if (!text.empty()) text += separator;
    text += key;
  }
  return text;
}

DataPath DataPath::Child(std::string_view path) const {
  DataPath child = *this;
  for (std::string& key : DataPath(path).keys) child.keys.push_back(std::move(key));
  if (child.keys.size() > deepest) throw BadRequest("The path is too deep");
  return child;
}

DataPath DataPath::First(size_t count) const {
  DataPath first;
  first.keys.assign(keys.begin(), keys.begin() + static_cast<ptrdiff_t>(count));
  return first;
}

DataPath DataPath::After(size_t count) const {
  DataPath rest;
  rest.keys.assign(keys.begin() + static_cast<ptrdiff_t>(count), keys.end());
  return rest;
}

bool DataPath::Contains(const DataPath& other) const {
  return keys.size() <= other.keys.size() && std::equal(keys.begin(), keys.end(), other.keys.begin());
}
