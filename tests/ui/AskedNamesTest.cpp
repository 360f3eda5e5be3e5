#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Assets.h"

namespace {

// All pictures, layouts and sounds that there are, and their folders.
struct Names {
  std::set<std::string> names, folders;
  explicit Names(std::initializer_list<const char*> kinds) {
    for (const char* kind : kinds) {
      for (const std::string& name : Assets::List(kind)) {
        names.insert(ToLower(name));
        folders.insert(ToLower(name.substr(0, name.rfind('/') + 1)));
      }
    }
  }
  // "{}" stands for anything, and so does what the code appends.
  bool Has(const std::string& name, bool goesOn) const {
    std::string pattern = std::regex_replace(name, std::regex(R"([.()+])"), R"(\$&)");
    pattern = std::regex_replace(pattern, std::regex(R"(\{[^}]*\})"), ".*") + (goesOn ? ".*" : "");
    return names.contains(name) || std::ranges::any_of(names, [expected = std::regex(pattern)](auto& one) {
             return std::regex_match(one, expected);
           });
  }
};

template <class Visitor>
void EachMatch(const std::string& text, const std::regex& pattern, Visitor visit) {
  for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found)
    visit(*found);
}

// Colours are looked after by the compiler: ThemeColour.
TEST(AskedNamesTest, CodeAsksForNoPictureLayoutOrSoundThatIsMissing) {
  const Names parts({"sprites", "templates", "scenes"}), sounds({"sounds"});
  const std::regex path(R"re("(?:Sprites/|Prefabs/)?([A-Z][\w ]*/[\w {}/.-]*)"(\)? \+)?)re");
  const std::regex playing(R"(Sounds::(?:Play|Clip)\(([^;]*))"), word(R"re("([^"]+)")re");
  const std::regex remark(R"(//[^\n]*|#include[^\n]*)");
  int asked = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(ProjectRoot() / "src")) {
    if (!file.is_regular_file()) continue;
    const std::string code = std::regex_replace(ReadFile(file.path()), remark, "");
    EachMatch(code, path, [&](const std::smatch& literal) {
      const std::string name = ToLower(literal[1].str());
      if (!parts.folders.contains(name.substr(0, name.rfind('/') + 1))) return;  // not one of ours
      ++asked;
      EXPECT_TRUE(parts.Has(name, literal[2].matched || name.ends_with('/')))
          << file.path() << " asks for " << literal[1];
    });
    EachMatch(code, playing, [&](const std::smatch& call) {
      EachMatch(call[1], word, [&](const std::smatch& name) {
        EXPECT_TRUE(sounds.Has(ToLower(name[1].str()), false)) << file.path() << " plays " << name[1];
      });
    });
  }
  EXPECT_GT(asked, 200);
}

}  // namespace
