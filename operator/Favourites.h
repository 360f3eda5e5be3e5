#pragma once
#include <cstdint>
#include <string>
#include <vector>

class Store;

// What a player has chosen as a favourite, in the order of its places. A new one takes the first free place,
// so that one exchanged for another in the same request stands where that one stood.
class Favourites {
 public:
  explicit Favourites(Store& store);

  static constexpr size_t places = 4;  // on a profile

  // Kinds are "card", "avatar" and "achievement".
  std::vector<std::string> Of(const std::string& customer, const char* kind) const;
  // Before the changes of a request: players see no gap where one was taken out earlier.
  void CloseGaps(const std::string& customer, const char* kind);
  // Refuses more than `most`.
  void Set(const std::string& customer, const char* kind, const std::string& code, bool favourite,
           int64_t most = INT64_MAX);

 private:
  Store& store;
};
