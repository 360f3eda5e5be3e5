/*
 * Checks writing and reading whole files, turning arbitrary text into file names, and preferences
 * kept in a JSON file. Each test that touches the disk does so in its own temporary folder.
 * Preferences are tested by opening the same path again, so that values must come from the file
 * and not from memory.
 */
#include "engine/data/Files.h"

#include <gtest/gtest.h>

#include <fstream>
#include <set>

#include "TemporaryFolder.h"
#include "engine/data/Log.h"
#include "engine/data/Preferences.h"

namespace {

TEST(Files, AreWrittenWholeAndReadBack) {
  const TemporaryFolder folder;
  const auto file = folder / "deep/er/file";
  // The length is given because the text holds a zero byte, at which a plain literal would end.
  const std::string content("a\0b\xff", 4);
  constexpr int nobody = 999'999'999;  // no process has such a number
  std::filesystem::create_directories(file.parent_path());
  // Leaves behind what a writer killed midway would. A later write must clear it away, or the
  // folder would hold two entries below.
  std::ofstream(file.parent_path() / fmt::format(".writing-{}-1", nobody)) << "killed";
  WriteFile(file, "old and longer");
  // The new content is shorter, so a tail of the old one would show if the file were overwritten
  // in place.
  WriteFile(file, content);
  EXPECT_EQ(ReadFile(file), content);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1)
      << "nothing left over";
  EXPECT_THROW(ReadFile(folder / "none"), DataError);
  EXPECT_THROW(WriteFile(folder / "deep", "a folder"), DataError);
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
  const std::string longText(1000, 'x');
  // Chosen to clash: "a b" with "a%20b" if the percent sign were left as it is, and two long texts
  // differing only in their last letter if names were merely cut to 200 bytes.
  const std::string texts[] = {"",  ".", "..",  "../a",    "/etc",   "a b",          "a%20b",
                               "%", "ä", "a/b", ".hidden", longText, longText + "x", std::string("a\0", 2),
                               "a"};
  std::set<std::string> names;
  for (const auto& text : texts) {
    const std::string name = EncodeFileName(text);
    // insert reports false for a name already present, that is, when two texts share one name.
    EXPECT_TRUE(names.insert(name).second) << text;
    EXPECT_LE(name.size(), 200u);
    EXPECT_EQ(name.find_first_of(std::string("/\0", 2)), name.npos);
    EXPECT_FALSE(name.empty() || name[0] == '.') << text;
  }
  EXPECT_EQ(EncodeFileName("card_12-a.png"), "card_12-a.png");
}

TEST(Preferences, AreKeptBetweenRuns) {
  const TemporaryFolder folder;
  {
    // The braces end this object before the file is opened again.
    Preferences preferences(folder / "prefs.json");
    EXPECT_EQ(preferences.GetInt("sound", 1), 1);
    preferences.SetInt("sound", 0);
    preferences.SetFloat("volume", 0.3f);
    preferences.SetText("name", "Änne");
    preferences.SetTime("seen", 1700000000000);
    preferences.SetInt("gone", 1);
    preferences.Delete("gone");
  }
  Preferences preferences(folder / "prefs.json");
  EXPECT_EQ(preferences.GetInt("sound", 1), 0);
  EXPECT_EQ(preferences.GetFloat("volume"), 0.3f);
  EXPECT_EQ(preferences.GetText("name"), "Änne");
  EXPECT_EQ(preferences.GetTime("seen"), 1700000000000);
  // The stored value is text, so the given default comes back instead of an error.
  EXPECT_EQ(preferences.GetInt("name", 7), 7) << "not a number";
  EXPECT_FALSE(preferences.Has("gone"));
}

TEST(Preferences, SetDamagedFilesAsideAndReportThem) {
  const TemporaryFolder folder;
  std::string reported;
  const LogListener listener([&](LogLevel level, const std::string& text) {
    if (level == LogLevel::Error) reported += text;
  });
  // The first text is cut short; the second is valid JSON but not an object.
  for (const char* damage : {"{\"a\":1", "[]"}) {
    WriteFile(folder / "prefs.json", damage);
    Preferences preferences(folder / "prefs.json");
    EXPECT_EQ(preferences.GetInt("a"), 0);
    // After the damage is set aside, the same object must still be able to save.
    preferences.SetInt("a", 2);
  }
  EXPECT_EQ(ReadFile(folder / "prefs.json.damaged-1"), "{\"a\":1");
  // The second damaged file gets the next number, so the first is not overwritten.
  EXPECT_EQ(ReadFile(folder / "prefs.json.damaged-2"), "[]");
  EXPECT_EQ(Preferences(folder / "prefs.json").GetInt("a"), 2);
  EXPECT_NE(reported.find("prefs.json.damaged-2"), reported.npos);
}

}  // namespace
