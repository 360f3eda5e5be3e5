#include "engine/data/Files.h"
#include "operator/Nickname.h"
#include "operator/Texts.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <sstream>

namespace {

std::vector<std::string> PlaceholdersOf(const std::string& text) {
  std::vector<std::string> found;
  for (size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) found.push_back(text.substr(at, 3));
  std::sort(found.begin(), found.end());
  return found;
}

TEST(Texts, EveryRowHasSixLanguages) {
  const Texts texts(ProjectRoot() / "operator/texts");
  for (const std::string& sheet : {texts.Strings(), texts.Tags()}) {
    std::set<std::string> keys;
    std::istringstream rows(sheet);
    for (std::string row; std::getline(rows, row);) {
      std::vector<std::string> fields;
      std::istringstream stream(row);
      for (std::string field; std::getline(stream, field, '|');) fields.push_back(field);
      ASSERT_EQ(fields.size(), 7u) << row;
      EXPECT_TRUE(keys.insert(fields[0]).second) << "twice: " << fields[0];
      EXPECT_EQ(fields[0].find("\\n"), std::string::npos)
          << "the game looks keys up without line breaks: " << row;
      for (size_t i = 1; i < fields.size(); ++i) {
        EXPECT_FALSE(fields[i].empty()) << row;
        EXPECT_EQ(PlaceholdersOf(fields[i]), PlaceholdersOf(fields[1])) << row;
      }
    }
    EXPECT_GT(keys.size(), 50u);
  }
}

TEST(Texts, ChoosesTheLanguageWantedMost) {
  for (const auto& [wanted, language] : {std::pair("de_DE", "de_DE"),
                                         {"fr-CH, fr;q=0.9, en;q=0.8", "fr_FR"},
                                         {"ja, en;q=0.5,it;q=0.7", "it_IT"},
                                         {"pt-PT", "pt_BR"},
                                         {"de;q=0", "en_GB"},
                                         {"tlh", "en_GB"},
                                         {"", "en_GB"}})
    EXPECT_EQ(Texts::Choose(wanted), language) << wanted;
}

TEST(Texts, FindsRudeNamesInDisguise) {
  const Texts texts(ProjectRoot() / "operator/texts");
  EXPECT_NE(FaultOfNickname("xX-Sh_it-Xx", texts.RudeWords()), "");
  EXPECT_EQ(FaultOfNickname("Passionate", texts.RudeWords()), "");
}

}  // namespace
