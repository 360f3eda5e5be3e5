#pragma once
#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Records.h"

// What is wrong with the content: "cards/SEA-reef.json:12: CLOWNFISH: no such rarity: COMON".
using Problems = std::vector<std::string>;

// A file that people edit. It knows on which line each object of it begins.
class ContentFile {
 public:
  // A missing file holds an empty list. One that isn't JSON is a problem, and then holds one too.
  ContentFile(const std::filesystem::path& folder, std::string name, Problems& problems);
  ContentFile(const ContentFile&) = delete;

  const std::string name;  // below the content's folder
  const Json& All() const { return json; }

  // `at` is an object of this file.
  void Report(const Json& at, const std::string& what) const;

  // Reads an object as a record; what can't be read and members that the record lacks are problems.
  template <Record T>
  T Read(const Json& object) const {
    T record{};
    try {
      CheckMembers(object, &record, &records::VisitMembers<T>);
      Populate(record, object);
    } catch (const DataError& error) {
      Report(object, error.what());
    }
    return record;
  }

 private:
  Problems& problems;
  Json json = Json::array();
  std::unordered_map<const Json*, int> lines;

  void FindLines(const std::string& text);
  void CheckMembers(const Json& object, void* record, records::MembersFunction members) const;
};
