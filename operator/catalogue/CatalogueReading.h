#pragma once
#include <unordered_set>

#include "operator/catalogue/Catalogue.h"

// Fills a catalogue from the files and checks that everything fits together.
struct Catalogue::Reading {
  Catalogue& catalogue;
  const std::filesystem::path& folder;
  Problems& problems;

  Reading(Catalogue& catalogue, const std::filesystem::path& folder, Problems& problems)
      : catalogue(catalogue), folder(folder), problems(problems) {}
  void Run();

 private:
  // Cards refer to one another, so their abilities are read once all cards are known.
  struct Entry {
    const ContentFile* file;
    const Json* json;
    Card* card;
  };
  std::vector<std::unique_ptr<ContentFile>> files;
  std::vector<Entry> entries;
  std::unordered_set<std::string> groupCodes, albumCodes, tags;

  const ContentFile& Open(const std::string& name);
  void ReadAlbums();
  void ReadCollection(const std::string& name);
  void ReadCard(const ContentFile& file, const Json& json, Collection& collection);
  void ReadCombos();
  void ReadFormulas();
  void ReadAbility(const Entry& entry);
  void ReadCosmetics();
  void ReadLoadingTexts();
  void OrderCollections();
  Card* Find(const ContentFile& file, const Json& at, const std::string& code);
};
