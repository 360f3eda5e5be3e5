#include "operator/catalogue/Catalogue.h"

#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "cards/model/RWCardModel.h"
#include "engine/data/Files.h"
#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"

namespace {

const std::filesystem::path content = ProjectRoot() / "operator/content";

// Two cards, one to a line from line 3.
struct SmallContent {
  TemporaryFolder folder;
  void Write(const std::string& firstCard) {
    WriteFile(folder / "albums.json", R"([{"id": 1, "code": "SEA", "name": "Sea"}])");
    WriteFile(folder / "cards/SEA-reef.json",
              R"({"id": 11, "code": "REEF", "name": "Reef", "album": "SEA", "year": 2019,
                  "cards": [
)" + firstCard + R"(,
{"id": 1102, "code": "CRAB", "name": "Crab", "rarity": "RARE", "power": 9, "energy": 1, "tags": ["Crab"],
 "fact": "Walks sideways."}]})");
  }
  std::string Fault() {
    try {
      Catalogue catalogue(folder.path);
      return "";
    } catch (const DataError& error) {
      return error.what();
    }
  }
};

std::string CardWith(const std::string& members) {
  return R"({"id": 1101, "code": "FISH", "name": "Fish", "power": 9, "energy": 1, "tags": ["Fish"],
             "fact": "Wet.", )" +
         members + "}";
}
std::string CardThat(const std::string& effect) {
  return CardWith(R"("rarity": "COMMON", "ability": {"title": "A", "text": "B", "effects": [{)" + effect +
                  "}]}");
}

}  // namespace

TEST(Catalogue, HoldsARichGameThatReadsAsItWasWritten) {
  const auto catalogue = Catalogue::Shared(content);
  EXPECT_GE(catalogue->Cards().size(), 300);
  std::map<std::string, int> collections;
  for (const auto& collection : catalogue->Collections())
    if (collection->parent) ++collections[collection->album];
  EXPECT_EQ(collections.size(), 9);
  for (const auto& [album, count] : collections)
    EXPECT_THAT(count, testing::AllOf(testing::Ge(3), testing::Le(5)));

  std::set<AbilityEffectEnum> effects;
  std::set<AbilityTrigger> triggers;
  for (const auto& card : catalogue->Cards()) {
    const auto read = RWCardModel::FromSyncArray(card->id, catalogue->Record(*card, "en_GB"), 1);
    EXPECT_EQ(NameOf(read.rarityTier()), card->rarity);
    EXPECT_EQ(read.abilities.size(), card->abilities.size()) << card->code;
    for (const Ability& ability : read.abilities) {
      effects.insert(ability.abilityEffect);
      triggers.insert(ability.abilityTrigger);
    }
  }
  EXPECT_EQ(effects.size(), 7);  // all that do something
  EXPECT_EQ(triggers.size(), 4);
}

TEST(Catalogue, AbilitiesSayWhichCardsTheyMean) {
  using enum AbilityTargetCondition;
  const struct {
    std::regex words;
    std::function<bool(const Ability&, const AbilityTarget&)> areTrue;
  } phrases[] = {
      {std::regex("your other "), [](auto&, auto& target) { return target.excludeSelf; }},
      {std::regex("a base "),
       [](auto&, auto& target) {
         return IsOneOf(target.targetCondition, MAXIMUM_POWER, MINIMUM_POWER, EXACT_POWER, MAXIMUM_ENERGY,
                        MINIMUM_ENERGY, EXACT_ENERGY);
       }},
      {std::regex("burning"), [](auto&, auto& target) { return target.targetCondition == BURNING; }},
      {std::regex("locked"), [](auto&, auto& target) { return target.targetCondition == LOCKED; }},
      // Cards that are played with an ability still count as those of the hand.
      {std::regex("hands? (and|or) (in )?play"),
       [](auto& ability, auto& target) {
         return ability.abilityTrigger == AbilityTrigger::ON_PLAY &&
                IsOneOf(target.targetType, AbilityTargetType::PLAYER_HAND, AbilityTargetType::OPPONENT_HAND,
                        AbilityTargetType::BOTH_HANDS);
       }},
  };
  const auto catalogue = Catalogue::Shared(content);
  for (const auto& card : catalogue->Cards()) {
    const auto read = RWCardModel::FromSyncArray(card->id, catalogue->Record(*card, "en_GB"), 1);
    for (size_t i = 0; i < std::size(phrases); i++) {
      const bool isTrue = std::ranges::any_of(read.abilities, [&](const Ability& ability) {
        const auto& counted = ability.modifierTarget;
        return phrases[i].areTrue(ability, ability.abilityTarget) ||
               (counted && phrases[i].areTrue(ability, *counted));
      });
      EXPECT_EQ(std::regex_search(card->ability.text, phrases[i].words), isTrue)
          << "phrase " << i << " in " << card->code << ": " << card->ability.text;
    }
  }
}

TEST(Catalogue, SaysWhatIsWrongAndWhere) {
  const struct {
    std::string card, fault;
  } cases[] = {
      {CardWith(R"("rarity": "COMMON")"), ""},
      {CardWith(R"("rarity": "COMON")"), "cards/SEA-reef.json:3: FISH: no such rarity: COMON"},
      {CardWith(R"("rarity": "COMMON", "enrgy": 2)"), "unknown member: enrgy"},
      {CardWith(R"("rarity": "COMMON", "rank": "x")"), ":3: "},
      {R"({"id": 1102, "code": "CRAB", "name": "F", "rarity": "RARE", "tags": ["F"], "fact": "F"})",
       "SEA-reef.json:4: CRAB: no id, or one that is taken: 1102"},
      {CardThat(R"("effect": "POWER", "value": 5, "target": "THIS_CARD", "condition1": "PLAYED_NEXT_TO",
                   "conditionTarget1": "CM_CRAB")"),
       ""},
      {CardThat(R"("effect": "POWER", "value": 5, "target": "THIS_CRAD")"), "no such target: \"THIS_CRAD\""},
      {CardThat(R"("effect": "POWER", "value": 5, "target": "THIS_CARD", "targetTag": "Fish,Crabs")"),
       "targetTag names nothing that exists: \"Crabs\""},
      {CardThat(R"("effect": "POWER", "value": 5, "target": "THIS_CARD", "condition1": "PLAYED_NEXT_TO",
                   "conditionTarget1": "CM_CARB")"),
       "conditionTarget1 names nothing that exists: CM_CARB"},
      {CardThat(R"("effect": "LOCK", "target": "OPPONENT")"), "LOCK needs cards as its target"},
      {CardThat(R"("effect": "ENERGY", "value": 1)"), "ENERGY for a player needs the trigger ON_RECYCLE"},
      {CardThat(R"("effect": "POWER", "value": 1, "target": "THIS_CARD", "duration": "NUMBER_OF_TURNS")"),
       "NUMBER_OF_TURNS needs a durationValue"},
      {"{", "SEA-reef.json: "},
  };
  SmallContent small;
  for (const auto& [card, fault] : cases) {
    small.Write(card);
    if (fault.empty()) {
      EXPECT_EQ(small.Fault(), "") << card;
    } else {
      EXPECT_THAT(small.Fault(), testing::HasSubstr(fault)) << card;
    }
  }
}

TEST(Catalogue, SpeaksOtherLanguages) {
  SmallContent small;
  small.Write(CardThat(R"("effect": "POWER", "value": 5, "target": "THIS_CARD")"));
  const auto translate = [&](const std::string& entry) {
    WriteFile(small.folder / "translations/de_DE/cards/SEA-reef.json", "{" + entry + "}");
    return small.Fault();
  };
  EXPECT_EQ(translate(R"("FISH": {"name": "Fisch"})"), "");
  const Catalogue catalogue(small.folder.path);
  const Catalogue::Card& fish = *catalogue.FindCard("FISH");
  EXPECT_EQ(catalogue.Record(fish, "de_DE")[0], "Fisch");
  EXPECT_EQ(catalogue.Record(fish, "fr_FR")[0], "Fish");
  EXPECT_EQ(catalogue.Fact(fish, "de_DE"), "Wet.");

  EXPECT_THAT(translate(R"("FSH": {"name": "Fisch"})"), testing::HasSubstr("no such entry: FSH"));
  EXPECT_THAT(translate(R"("FISH": {"nam": "Fisch"})"), testing::HasSubstr("FISH has no such text: nam"));
  EXPECT_THAT(translate(R"("FISH": {"text": "+5:power:"})"), testing::HasSubstr("the icons or numbers"));
}

// Games keep it with the card.
TEST(Catalogue, ACorrectedFactIsANewVersionOfItsCard) {
  SmallContent small;
  std::string card = CardWith(R"("rarity": "COMMON")");
  const auto version = [&] {
    small.Write(card);
    return Catalogue(small.folder.path).FindCard("FISH")->version;
  };
  const auto before = version();
  EXPECT_EQ(version(), before);
  card.replace(card.find("Wet."), 4, "Dry.");
  EXPECT_NE(version(), before);
}

TEST(Ownership, WelcomesANewPlayerAndKeepsCountOfCopies) {
  TestOperator test;
  TestPlayer player(test);
  const auto summary = [&](int64_t after) {
    return test.Get("GET", "cards/summary/modifiedAfter/" + std::to_string(after), {}, player.Session());
  };
  const Json first = summary(0);
  int owned = 0;
  for (const Json& card : first["cards"]) owned += card[0] > 0;
  EXPECT_GE(owned, 40);

  Ownership& ownership = test.host.ownership;
  const std::string& customer = player.customer;
  const int clownfish = 1101, reef = 1110;  // the reef is made of clownfish, among others
  ownership.ChangeCards(customer, clownfish, {.locked = 2, .trading = 2}, test.now);
  const Json second = summary(first["maxTimestamp"]);
  EXPECT_EQ(second["cards"].size(), 2);
  EXPECT_EQ(second["cards"][std::to_string(clownfish)][1], 2);
  EXPECT_EQ(second["cards"][std::to_string(reef)][5]["fuseReady"]["1"]["have"],
            first["cards"][std::to_string(reef)][5]["fuseReady"]["1"]["have"].get<int>() - 2);

  EXPECT_THROW(ownership.ChangeCards(customer, clownfish, {.count = -2}, test.now), Refusal);
  EXPECT_THROW(ownership.ChangeCards(customer, clownfish, {.locked = -1}, test.now), Refusal);
  EXPECT_TRUE(summary(second["maxTimestamp"])["cards"].empty());

  ownership.ChangeCards(customer, clownfish, {.count = 1}, test.now + 1);
  EXPECT_EQ(summary(0)["cards"][std::to_string(clownfish)][6], first["cards"][std::to_string(clownfish)][6])
      << "another copy makes no new card";
}
