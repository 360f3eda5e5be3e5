#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "operator/catalogue/Content.h"
#include "operator/catalogue/ContentFile.h"
#include "operator/catalogue/Translations.h"

// Everything that a player can collect, read from the content's files, checked, and in the form in which the
// game receives it. Texts come in the language asked for, or in English.
//
//   Catalogue catalogue("operator/content");   // throws DataError with all that is wrong
//   const Catalogue::Card* card = catalogue.FindCard("CLOWNFISH");
//   Json array = catalogue.Record(*card, "pt_BR");
class Catalogue {
 public:
  // Differs once anything that the game receives of a record does, in any language.
  using Version = int64_t;
  struct Collection : ContentCollection {
    Version version = 0;
    std::string file;
    int parent = 0;  // 0 for an album
    int order = 0;   // among its siblings
    int size = 0;
  };
  struct Combo : ContentCombo {
    int number = 0;
  };
  struct Cosmetic : ContentCosmetic {
    Version version = 0;
  };
  struct Card : ContentCard {
    Version version = 0;
    const Collection* collection = nullptr;
    int tier = 0;  // of the rarity
    Json abilities = Json::array();
    ContentAbility ability;
    const Combo* combo = nullptr;
    const ContentFormula* madeBy = nullptr;
    const ContentFormula* usedIn = nullptr;
  };

  explicit Catalogue(const std::filesystem::path& folder);
  Catalogue(const Catalogue&) = delete;
  // One for all who ask for the same files, as long as nobody edits them.
  static std::shared_ptr<const Catalogue> Shared(const std::filesystem::path& folder);

  const std::vector<std::unique_ptr<Collection>>& Collections() const { return collections; }  // and albums
  const std::vector<std::unique_ptr<Card>>& Cards() const { return cards; }
  const std::vector<Cosmetic>& Cosmetics() const { return cosmetics; }
  const std::vector<ContentFact>& Facts() const { return facts; }
  const std::vector<ContentTip>& Tips() const { return tips; }

  // Null when there is none.
  const Card* FindCard(int id) const;
  const Card* FindCard(const std::string& code) const;

  // What the game's sync reads.
  Json Record(const Card& card, const std::string& language) const;
  Json Record(const Collection& collection, const std::string& language) const;
  Json Record(const Cosmetic& cosmetic, const std::string& language) const;
  std::string Fact(const Card& card, const std::string& language) const;

  // What the card adds to the strength of a deck.
  static int StrengthOf(const Card& card);

  // English, and those with a translation.
  const std::vector<std::string>& Languages() const { return translations.Languages(); }

  // When any of the files was last written, epoch milliseconds.
  int64_t Written() const { return written; }
  static int64_t WrittenAt(const std::filesystem::path& folder);

 private:
  struct Reading;

  const int64_t written;
  std::vector<std::unique_ptr<Collection>> collections;
  std::vector<std::unique_ptr<Card>> cards;
  std::vector<std::unique_ptr<Combo>> combos;
  std::vector<ContentFormula> formulas;
  std::vector<Cosmetic> cosmetics;
  std::vector<ContentFact> facts;
  std::vector<ContentTip> tips;
  std::unordered_map<int, const Card*> cardsById;
  std::unordered_map<std::string, const Card*> cardsByCode;
  Translations translations;

  Translations::EnglishTexts Texts() const;
  template <class T>
  void SetVersion(T& record) const;
};
