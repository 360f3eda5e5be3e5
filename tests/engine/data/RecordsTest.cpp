/*
 * Checks how JSON is read into plain structs and written back, along with the parser and the map
 * that keeps its order. A struct lists its members once in Members, and a visitor passed to it
 * does the reading or writing, so both directions share names and order. The tests compare whole
 * texts after a round trip, the values left after lenient or partial input, and the exact wording
 * of errors.
 */
#include "engine/data/Records.h"

#include <gtest/gtest.h>

namespace {

// Stored as its number: 1 is Rare, 2 is Epic.
enum class Tier { Common, Rare, Epic };

struct Ability {
  std::string effect;
  float value = 1;
  template <class V>
  void Members(V&& v) {
    v("effect", effect);
    v("value", value);
  }
};

struct Deck {
  int id = 0;
  int64_t modified = 0;
  std::string name = "new deck";
  bool open = false;
  Tier tier = Tier::Common;
  Ability leader;
  std::vector<Ability> abilities;
  std::optional<int> rank;
  std::shared_ptr<Ability> combo;
  OrderedMap<int, Ability> turns;
  std::map<std::string, int> counts;
  Json extra;
  std::string assets;
  std::string tags;
  int tagCount = 0;
  int legacyCalls = 0;

  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("modified", modified);
    v("name", name);
    v("open", open);
    v("tier", tier);
    v("leader", leader);
    v("abilities", abilities);
    v("rank", rank);
    v("combo", combo);
    // Entries are merged by key in either read mode, unlike those of counts.
    v.Merge("turns", turns);
    v("counts", counts);
    v("extra", extra);
    // The string holds JSON text, which is written as JSON and not as a quoted string.
    v.Raw("assets", assets);
    // Written from tags, but read through the function, which counts its calls.
    v.Setter("tags", tags, [&](std::string text) {
      tags = std::move(text);
      ++tagCount;
    });
    // Has no value to write, so it is only read; written text does not contain it.
    v.Setter("legacy", [&](std::vector<int> numbers) { legacyCalls += static_cast<int>(numbers.size()); });
  }
};

// Returns the message of the DataError that reading causes, so tests can compare its whole text;
// any other exception passes through.
template <class T>
std::string ErrorOf(const char* text) {
  try {
    FromJson<T>(ParseJson(text));
  } catch (const DataError& error) {
    return error.what();
  }
  return "no error";
}

TEST(Records, WriteWhatTheyRead) {
  // The keys 9 and 2 are out of order on purpose, since turns must keep the order read. The value
  // 0.1 must come back as written, not with the extra digits of a float turned into a double.
  const std::string text =
      R"({"id":7,"modified":1700000000000,"name":"Änder","open":true,"tier":2,"leader":{"effect":"","value":0.1},)"
      R"("abilities":[{"effect":"boost","value":2.0}],"rank":3,"combo":{"effect":"x","value":1.0},)"
      R"("turns":{"9":{"effect":"b","value":1.0},"2":{"effect":"a","value":1.0}},"counts":{"a":1},"extra":[1,null],)"
      R"("assets":{"img":"k","b":[1]},"tags":"t"})";
  const auto deck = FromJson<Deck>(ParseJson(text));
  EXPECT_EQ(deck.tier, Tier::Epic);
  EXPECT_EQ(deck.assets, R"({"img":"k","b":[1]})");
  EXPECT_EQ(deck.tagCount, 1);
  EXPECT_EQ(JsonText(ToJson(deck)), text);
}

TEST(Records, IgnoreNullsAndUnknownMembersAndConvertLeniently) {
  const auto deck = FromJson<Deck>(ParseJson(
      R"({"id":"12","name":null,"nobody":{},"modified":3.0,"open":1,"tier":"1","leader":null,"rank":"","combo":null,
          "abilities":[null,{"effect":5}],"turns":[null,{"effect":"one"}],"legacy":[1,2],"tags":null})"));
  // Text that holds a number counts as one. In the same way 3.0 is taken as whole, 1 as true and
  // "1" as Tier::Rare.
  EXPECT_EQ(deck.id, 12);
  EXPECT_EQ(deck.name, "new deck");
  EXPECT_EQ(deck.modified, 3);
  EXPECT_TRUE(deck.open);
  EXPECT_EQ(deck.tier, Tier::Rare);
  // A null in a list keeps its place as a default record, so later positions do not shift.
  ASSERT_EQ(deck.abilities.size(), 2u);
  EXPECT_EQ(deck.abilities[1].effect, "5");
  EXPECT_FALSE(deck.combo);
  // A list can fill a map, with positions as keys. Its null is left out, so only key 1 exists.
  ASSERT_EQ(deck.turns.size(), 1u);
  EXPECT_EQ(deck.turns.at(1).effect, "one");
  // Two numbers in one call, as the setter adds up sizes.
  EXPECT_EQ(deck.legacyCalls, 2);
  // A null does not reach the setter.
  EXPECT_EQ(deck.tagCount, 0);
}

TEST(Records, ErrorsNameRecordAndMember) {
  EXPECT_EQ(ErrorOf<Deck>(R"({"abilities":[{},{"value":[1]}]})"),
            "Deck.abilities[1].value: expected a number, got a list");
  EXPECT_EQ(ErrorOf<Deck>(R"({"id":"twelve"})"), "Deck.id: expected a number, got text \"twelve\"");
  // An int ends at 2147483647, so this must be refused rather than wrapped.
  EXPECT_EQ(ErrorOf<Deck>(R"({"id":3000000000})"), "Deck.id: 3000000000 is out of range");
  EXPECT_EQ(ErrorOf<Deck>(R"({"id":2.5})"), "Deck.id: expected a whole number, got 2.5");
  // The largest unsigned 64-bit number, which would become -1 if it were first taken as signed.
  EXPECT_EQ(ErrorOf<Deck>(R"({"id":18446744073709551615})"), "Deck.id: 18446744073709551615 is out of range");
  EXPECT_EQ(ErrorOf<Deck>(R"({"open":"maybe"})"), "Deck.open: expected true or false, got text \"maybe\"");
  EXPECT_EQ(ErrorOf<Deck>(R"({"turns":{"x":{}}})"), "Deck.turns.x: expected a number as key");
  // For a list the path begins with the name of its element type.
  EXPECT_EQ(ErrorOf<std::vector<Deck>>(R"([{"name":{}}])"), "Deck[0].name: expected text, got an object");
  EXPECT_EQ(ErrorOf<Deck>("3"), "Deck: expected an object, got a number");
  // The raw text is not complete JSON, so writing it would spoil the whole output.
  EXPECT_THROW(ToJson(Deck{.assets = "{"}), DataError);
}

TEST(Records, PopulateMergesOrReplaces) {
  Deck deck{.id = 1, .leader = {"old", 5}, .counts = {{"a", 1}}};
  deck.turns[1] = {"first", 5};
  deck.combo = std::make_shared<Ability>(Ability{"old", 5});
  const Json news = ParseJson(R"({"leader":{"effect":"new"},"combo":{"effect":"new"},"counts":{"b":2},
                                  "turns":{"1":{"effect":"again"},"2":{}}})");
  Deck merged = deck;
  // Copying a deck copies only the pointer. Without an ability of its own, filling merged would
  // also change the one deck still uses below.
  merged.combo = std::make_shared<Ability>(*deck.combo);
  Populate(merged, news);
  EXPECT_EQ(merged.leader.value, 5);
  EXPECT_EQ(merged.combo->value, 5);
  EXPECT_EQ(merged.counts.size(), 2u);

  // A member named in the news now starts from its defaults, so leader.value goes from 5 to 1.
  // Members not named, such as id, stay as they are.
  Populate(deck, news, ReadMode::Replace);
  EXPECT_EQ(deck.id, 1);
  EXPECT_EQ(deck.leader.value, 1);
  EXPECT_EQ(deck.combo->value, 1);
  EXPECT_EQ(deck.counts.size(), 1u);
  EXPECT_EQ(deck.turns.size(), 2u) << "merged whatever the mode";
  EXPECT_EQ(deck.turns[1].value, 5);
}

TEST(JsonParsing, KeepsOrderAndLastOfRepeatedMembers) {
  // The repeated b keeps its first place but takes its last value.
  EXPECT_EQ(JsonText(ParseJson(R"({"b":1,"a":{"z":[],"y":{}},"b":3})")), R"({"b":3,"a":{"z":[],"y":{}}})");
  // A byte that is not valid UTF-8 is written as the replacement character, so the output stays
  // readable JSON.
  EXPECT_EQ(JsonText(Json("\xff!")), "\"\xef\xbf\xbd!\"");
}

TEST(JsonParsing, BadTextIsAnError) {
  for (const std::string text : {"", "{", "[1,]", "{\"a\":1}x", "\"\xff\"", "nul"}) {
    EXPECT_THROW(ParseJson(text), DataError) << text;
    EXPECT_FALSE(TryParseJson(text)) << text;
  }
  // Nesting this deep must end in an error, not in an exhausted stack.
  EXPECT_THROW(ParseJson(std::string(100000, '[')), DataError);
  try {
    // In the second line two spaces, "a", the colon and a space fill columns 1 to 7, so x stands
    // at 8.
    ParseJson("{\n  \"a\": x}");
  } catch (const DataError& error) {
    EXPECT_TRUE(std::string_view(error.what()).starts_with("parse error at line 2, column 8"))
        << error.what();
  }
}

TEST(JsonParsing, ValueOrFallsBack) {
  const Json json = ParseJson(R"({"a":"5","b":null,"c":[]})");
  EXPECT_EQ(ValueOr(json, "a", 1), 5);
  EXPECT_EQ(ValueOr(json, "b", 1), 1);
  // A list cannot become a number, so the default is used here too instead of an exception.
  EXPECT_EQ(ValueOr(json, "c", 1), 1);
  EXPECT_EQ(ValueOr(Json(), "a", "none"), "none");
}

TEST(OrderedMap, KeepsOrderOverErasingCopyingAndMoving) {
  OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
  EXPECT_EQ(map.erase("a"), 1u);
  EXPECT_EQ(map.erase("a"), 0u);
  // An erased key comes back at the end, while c below keeps its place when overwritten: c, b, a.
  map["a"] = 4;
  map["c"] = 5;
  auto copy = map;
  // Clearing the source first shows that the copy owns its entries.
  map.clear();
  auto moved = std::move(copy);
  std::string order;
  for (const auto& [key, value] : moved) order += key + std::to_string(value);
  EXPECT_EQ(order, "c5b3a4");
  EXPECT_EQ(*moved.Find("b"), 3);
  EXPECT_EQ(moved.Find("x"), nullptr);
  EXPECT_THROW(moved.at("x"), std::out_of_range);
}

}  // namespace
