#include "cards/filters/FilterHelper.h"

#include <numeric>

#include "cards/CardWorld.h"
#include "cards/filters/CardSearch.h"
#include "cards/filters/CriteriaTexts.h"

namespace {

// Six cards named by letters, in two albums, so that a result reads as a word.
struct FilteredCards : CardWorld {
  FilteredCards() {
    DatabaseManager::DeleteAllCardsAndCollections();
    const auto collection = [](int id, int parent, const char* code, int size) {
      RWCollection made;
      made.id = made.order = id;
      made.parent = parent;
      made.code = code;
      made.size = size;
      return made;
    };
    DatabaseManager::InsertCollections(
        false, {collection(1, 0, "EMPTY", 0), collection(2, 0, "SEA", 0), collection(3, 0, "SPA", 0),
                collection(20, 2, "REEF", 2), collection(21, 2, "DEEP", 2), collection(30, 3, "MOON", 2)});
    const struct {
      int collection;
      const char *type, *formula, *ability;
    } cards[] = {{20, "normal", "", ""},
                 {20, "limited", "", R"([{"trigger":0,"effect":0,"target":3}])"},
                 {21, "normal", "5", R"([{"trigger":2,"effect":4,"target":5,"duration":1}])"},
                 {21, "crafted", "", ""},
                 {30, "level", "6", ""},
                 {30, "referral", "", ""}};
    std::vector<RWCardModel> models;
    for (int id = 1; const auto& [cid, type, formula, ability] : cards) {
      RWCardModel card = TestCard(id, std::string(1, static_cast<char>('@' + id)));
      card.cid = cid;
      card.power = card.rarity = id;
      card.acquireType = type;
      card.componentFormulaID = formula;
      card.SetAbilityString(ability);
      if (*ability) card.abilityText = "Does something";
      models.push_back(card);
      ++id;
    }
    DatabaseManager::InsertCards(models);
  }
  static std::string Word(const CardList& cards) {
    std::string word;
    for (const CardModel& card : cards) word += card->name;
    return word;
  }
};

}  // namespace

TEST(FilterHelper, EveryCriterionKeepsTheCardsThatMeetIt) {
  const FilteredCards world;
  using enum Criteria;
  std::vector<int> longList(100'000);
  std::iota(longList.begin(), longList.end(), 3);
  const struct {
    Criteria kind;
    std::vector<int> values;
    const char* kept;
  } cases[] = {
      {OWNED, {}, ""},
      {OWNED, {5, 1, 99}, "AE"},
      {OWNED, longList, "CDEF"},
      {UNOWNED, {}, "ABCDEF"},
      {CMID_NOT, {1, 2}, "CDEF"},
      {RARITY, {2, 6}, "BF"},
      {POWER, {3}, "C"},
      {POWER, {2, 5}, "BCDE"},
      {POWER, {}, "ABCDEF"},
      {CARDTYPE, {2}, "CE"},
      {CARDTYPE, {0, 1}, "AB"},
      {CARDTYPE, {4, 17, -1}, ""},  // the only one is an ingredient
      {CARDTYPECRAFTING, {0, 1}, "ACE"},
      {COLLECTION, {3, 21, 777}, "CD"},
      {CATEGORY, {1}, "EF"},  // the second of the albums that have cards
      {CATEGORY, {0, 9}, "CD"},
      {CATEGORY, {9}, "CDEF"},
      {CATEGORY, {8, -1}, ""},
      {ABILITY, {0, 1}, "BC"},
      {ABILITY, {1}, "ADEF"},
      {ABILITY, {2, 5}, "B"},
      {ABILITY, {3}, "C"},
      {ABILITY_TRIGGER, {1}, "C"},
      {ABILITY_TARGET, {1, 2}, "B"},
      {ABILITY_DURATION, {0, 1}, "C"},
      {ABILITY_DURATION, {1}, ""},
      {ALBUM_AND_COLLECTIONS, {1}, "ABCDEF"},
  };
  for (const auto& [kind, values, kept] : cases) {
    const FilterCriteria criterion{kind, values};
    EXPECT_EQ(
        FilteredCards::Word(FilterHelper::FilterCardsWithCriteria({criterion}, {"DEEP", "SPA", "GONE"})),
        kept)
        << NameOf(kind) << testing::PrintToString(values).substr(0, 50);
    EXPECT_EQ(CriteriaNamed(NameOf(kind)), kind);
  }
  // Together, in any order: an alternative inside one doesn't open the others.
  EXPECT_EQ(FilteredCards::Word(FilterHelper::FilterCardsWithCriteria({{POWER, {4, 6}}, {CARDTYPE, {0, 2}}})),
            "E");
  EXPECT_EQ(FilteredCards::Word(FilterHelper::FilterCardsWithCriteria({})), "ABCDEF");
}

TEST(FilterHelper, EveryChoiceFindsACardOfTheGame) {
  const CardWorld world;
  using enum Criteria;
  for (const Criteria kind :
       {RARITY, CARDTYPE, CARDTYPECRAFTING, ABILITY, ABILITY_TRIGGER, ABILITY_TARGET, ABILITY_DURATION})
    for (int option = 0; const char* text : OptionsOf(kind))
      EXPECT_FALSE(FilterHelper::FilterCardsWithCriteria({{kind, {option++}}}).empty()) << text;
}

TEST(CardSearch, FindsNamesFirstAndIgnoresAccents) {
  CardList cards;
  const auto add = [&](const char* name, const char* ability = "", std::vector<std::string> tags = {}) {
    RWCardModel card = TestCard(static_cast<int>(cards.size()) + 1, name);
    card.abilityText = ability;
    card.tags = std::move(tags);
    cards.push_back(std::make_shared<RWCardModel>(card));
  };
  add("Night", "Gives <b>Ca</b>f\u00e9 power");
  add("The Caf\u00e9");
  add("Caf\u00e9 Owner's Cat");
  add("CAF\u00c9");
  add("Tagged", "", {"cafeteria"});
  add("Tagged too", "owner cat", {"dog"});
  add("C\u0153ur de Stra\u00dfe");
  const auto found = [&](const char* text) {
    std::string names;
    for (const CardModel& card : SearchCards(cards, text, {{"dog", "Hund"}}))
      names += std::to_string(card->id);
    return names;
  };
  EXPECT_EQ(found(""), "1234567");
  EXPECT_EQ(found("cafe"), "43215");
  EXPECT_EQ(found("owner\u2019s"), "3");
  EXPECT_EQ(found("cat, owner"), "36");  // single words, in any order
  EXPECT_EQ(found("hund"), "6");         // a tag as it is read
  EXPECT_EQ(found("coeur") + found("strasse"), "77");
  EXPECT_EQ(found("cat cat"), "");
  EXPECT_EQ(found("zzz"), "");
}
