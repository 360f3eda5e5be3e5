#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/data/NumberStyle.h"
#include "engine/data/Random.h"
#include "engine/data/Unicode.h"

namespace {

TEST(Unicode, CountsAndCutsInUtf16Units) {
  const std::string text = "aé😀b";
  EXPECT_EQ(Utf16Length(text), 5u);
  EXPECT_EQ(Utf16Substring(text, 1, 3), "é😀");
  EXPECT_EQ(Utf16Substring(text, 0, 3), "aé") << "no half characters";
  EXPECT_EQ(Utf16Substring(text, 3), "b");
  EXPECT_EQ(Utf16Substring(text, 9), "");
}

TEST(Unicode, ComparesAndChangesLetters) {
  EXPECT_EQ(RemoveAccents("Crème Ångström ñ"), "Creme Angstrom n");
  EXPECT_EQ(ToUpper("straße i ć"), "STRASSE I Ć");
  EXPECT_EQ(ToLower("ÀI"), "ài");
  EXPECT_TRUE(EqualIgnoringCase("ÉCOLE", "école"));
  EXPECT_TRUE(ContainsIgnoringCase("Große École", "ÉCO"));
  EXPECT_TRUE(ContainsIgnoringCase("any", ""));
  EXPECT_FALSE(ContainsIgnoringCase("any", "b"));
  EXPECT_EQ(SearchKey("L’Âge d'Œuvre"), "l'age d'oeuvre");
  EXPECT_LT(CompareInLanguage("éa", "eb"), 0);
  EXPECT_LT(CompareInLanguage("a", "B"), 0);
  EXPECT_GT(CompareInLanguage("ö", "z", "sv"), 0);
  EXPECT_LT(CompareInLanguage("ö", "z", "de"), 0);
}

TEST(Unicode, ReadsOnlyWholeNumbersAndReplacesEachPartOnce) {
  EXPECT_EQ(ToNumber("-12"), -12);
  EXPECT_EQ(ToNumber<int64_t>("4000000000"), 4'000'000'000);
  for (const char* text : {"", "12a", " 12", "4000000000"}) EXPECT_EQ(ToNumber(text), std::nullopt) << text;
  std::string text = "a-a-";
  ReplaceAll(text, "a", "aa");
  EXPECT_EQ(text, "aa-aa-");
}

TEST(NumberStyle, WritesAsEachLanguageDoes) {
  const std::vector<std::string> expected[] = {{"en_GB", "-12,480", "1.50", "2.5%", "-20%"},
                                               {"pt_BR", "-12.480", "1,50", "2,5%", "-20%"},
                                               {"fr_FR", "-12\u00A0480", "1,50", "2,5\u00A0%", "-20\u00A0%"},
                                               {"de_DE", "-12.480", "1,50", "2,5\u00A0%", "-20\u00A0%"},
                                               {"xx", "-12,480", "1.50", "2.5%", "-20%"}};
  for (const auto& texts : expected) {
    const NumberStyle& style = NumberStyle::Of(texts[0]);
    EXPECT_EQ(texts, std::vector({texts[0], style.Grouped(-12'480), style.Decimal(1.5, 2), style.Percent(2.5),
                                  style.Percent(-20)}));
  }
}

TEST(NumberStyle, TellsWhichCountsTakeTheSingular) {
  const std::map<std::string, std::vector<int>> singular = {
      {"en_GB", {1}}, {"pt_BR", {1}}, {"es_ES", {1}}, {"it_IT", {1}}, {"fr_FR", {0, 1}}, {"de_DE", {1}}};
  for (const auto& [locale, expected] : singular) {
    std::vector<int> ones;
    for (const int count : {0, 1, 2, 21, 101})
      if (NumberStyle::Of(locale).IsOne(count)) ones.push_back(count);
    EXPECT_EQ(ones, expected) << locale;
  }
}

TEST(Random, SeedsRepeatAndEveryChoiceHappens) {
  const std::vector<int> numbers{1, 2, 3, 4, 5};
  Random first(7), second(7);
  EXPECT_EQ(first.Pick(numbers, 5), second.Pick(numbers, 5));
  EXPECT_NE(Random().Int(0, 1 << 30), Random().Int(0, 1 << 30));

  std::set<int> picked;
  std::set<std::vector<int>> orders;
  for (int i = 0; i < 300; ++i) {
    picked.insert(first.Pick(numbers));
    auto some = first.Pick(numbers, 2);
    EXPECT_EQ(some.size(), 2u);
    EXPECT_NE(some[0], some[1]);
    orders.insert(some);
    EXPECT_EQ(first.Int(3, 4), 3);
  }
  EXPECT_EQ(picked.size(), 5u);
  EXPECT_EQ(orders.size(), 20u);
  EXPECT_EQ(first.Pick(numbers, 9).size(), 5u);
}

}  // namespace
