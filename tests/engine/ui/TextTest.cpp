#include "engine/ui/Text.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScreenAudit.h"
#include "engine/ui/TextLinks.h"

namespace {

// Each run as its marks and its letters: "[b]bold".
std::string Describe(const TextMarkup& markup) {
  std::string text;
  uint32_t run = UINT32_MAX;
  for (const TextCharacter& character : markup.characters) {
    if (std::exchange(run, character.run) != character.run) {
      const TextRun& look = markup.RunOf(character);
      text += '[';
      if (look.bold) text += 'b';
      if (look.underlined) text += 'u';
      if (look.color) text += 'c';
      if (look.scale != 1) text += fmt::format("{:.0f}%", look.scale * 100);
      if (look.alignment) text += 'a';
      if (look.link >= 0) text += "@" + markup.links[look.link];
      text += ']';
    }
    text += character.sprite >= 0 ? "{" + markup.sprites[character.sprite] + "}"
                                  : FromCharacters(std::u32string(1, character.code));
  }
  return text;
}

TEST(TextMarkupTest, TagsMakeRunsAndAllElseStaysAsTyped) {
  constexpr std::pair<const char*, const char*> cases[] = {
      {"plain", "[]plain"},
      {"a <b>b <u>c</b> d</u>", "[]a [b]b [bu]c[u] d"},  // overlapping
      {"9<size=60%>/10</size>!", "[]9[60%]/10[]!"},
      {"<color=#FF8800>é</color><br>x", "[c]é[]\nx"},
      {"<sprite name=\"power\">+5", "[]{Text/power}+5"},
      {"<align=\"left\">go <link=\"https://a.b/?c=d\">there</link>", "[a]go [a@https://a.b/?c=d]there"},
      {"1 < 2 > 0 <3 <i>x</i> <color=red>", "[]1 < 2 > 0 <3 <i>x</i> <color=red>"},
      {"<<b>x</b", "[]<[b]x</b"},
      {"\xFFz", "[]\uFFFDz"},
  };
  for (auto& [text, expected] : cases) EXPECT_EQ(Describe(TextMarkup::Parse(text)), expected) << text;
  EXPECT_EQ(Describe(TextMarkup::Parse("<b>x</b>", true)), "[]<b>x</b>");
}

struct TextTest : testing::Test {
  World world;
  Text& text = world.Root().AddChild("text").Add<Text>();

  static void SetUpTestSuite() { InstallPlatform(); }

  template <class Change>
  void Restyle(Change change) {
    TextStyle style = text.Style();
    change(style);
    text.SetStyle(style);
  }
  std::vector<std::string> Lines() {
    std::vector<std::string> lines;
    for (auto& line : text.Layout().lines) {
      std::u32string letters;
      for (size_t i = line.first; i < line.end; ++i) letters += text.Layout().characters[i].code;
      lines.push_back(FromCharacters(letters));
    }
    return lines;
  }
  using Expected = std::vector<std::string>;
  DisplayList Drawn(float pixels = 1) {
    DisplayList list;
    DrawContext context{list, Matrix::Scale({pixels, pixels}), pixels};
    text.Draw(context);
    return list;
  }
};

TEST_F(TextTest, BreaksLinesBetweenWordsAndInsideOnlyWhereAWordIsTooLong) {
  text.object().rect.SetSize({260, 500});
  text.SetText("Cards of the deep-sea\n\nWWWWWWWWWWWWWW");
  const auto lines = Lines();
  ASSERT_EQ(lines.size(), 5u);
  EXPECT_EQ(lines[0] + "|" + lines[1] + "|" + lines[2], "Cards of |the deep-sea\n|\n")
      << "no word stands alone";
  EXPECT_EQ(lines[3] + lines[4], "WWWWWWWWWWWWWW");
  for (auto& line : text.Layout().lines) EXPECT_LE(line.width, 260.1f);

  Restyle([](TextStyle& style) { style.wrap = false; });
  EXPECT_EQ(Lines().size(), 3u);
}

TEST_F(TextTest, NoLineEndsAtASpaceThatFrenchSetsBesideSignsAndWithinNumbers) {
  text.SetText("On dit « allô » ! Et 1 000 cartes");
  const float whole = text.PreferredWidth();
  for (float width = whole / 2; width < whole; width += 5) {
    text.object().rect.SetWidth(width);
    for (const std::string& line : Lines())
      EXPECT_TRUE(line.find_first_of("!0") != 0 && !line.starts_with("»") && !line.ends_with("« ")) << line;
  }
}

TEST_F(TextTest, ThePreferredSizeIsExactlyEnough) {
  text.SetText("A chip: <b>rare</b> <size=50%>tiny</size> AVATAR");
  text.object().rect.SetWidth(text.PreferredWidth());
  EXPECT_EQ(Lines().size(), 1u);
  const float oneLine = text.PreferredHeight();
  text.object().rect.SetWidth(text.PreferredWidth() - 5);
  EXPECT_EQ(Lines().size(), 2u);
  EXPECT_GT(text.PreferredHeight(), oneLine * 1.5f);
  text.SetSize(text.Style().size * 2);
  EXPECT_GT(text.PreferredWidth(), 0);
}

TEST_F(TextTest, LongTextsEndInDotsOrShrink) {
  text.object().rect.SetSize({200, 50});
  text.SetText("A very long nickname");
  Restyle([](TextStyle& style) {
    style.wrap = false;
    style.overflow = TextOverflow::Ellipsis;
  });
  const std::string shortened = Lines().at(0);
  EXPECT_TRUE(shortened.starts_with("A very") && shortened.ends_with("…")) << shortened;
  EXPECT_LE(text.Layout().extent.x, 200.1f);

  // Wrapped text loses the lines that have no room.
  Restyle([](TextStyle& style) { style.wrap = true; });
  EXPECT_EQ(Lines().size(), 1u);

  Restyle([](TextStyle& style) {
    style.autoSize = true;
    style.size = 90;
  });
  const float small = text.Layout().size;
  EXPECT_EQ(Lines().back().back(), 'e');
  text.object().rect.SetSize({400, 120});
  EXPECT_GT(text.Layout().size, small);
  EXPECT_LE(text.Layout().extent.y, 120);
  text.object().rect.SetSize({4000, 1000});
  EXPECT_EQ(text.Layout().size, 90);
}

TEST_F(TextTest, CaptionsOfARowOfButtonsShareTheSmallestSize) {
  Object& row = world.Root().AddSleepingChild("row");
  std::vector<Text*> captions;
  for (const char* words : {"Yes", "A much longer answer", "No"}) {
    Object& button = row.AddSleepingChild("button");
    button.Add<Button>();
    button.rect.SetSizeDelta({200, 60});
    Object& object = button.AddSleepingChild("caption");
    object.rect.Stretch();
    captions.push_back(&object.Add<Text>());
    Binder bind(*captions.back(), [](const char* name) {
      return std::string_view(name) == "sharesSize" || std::string_view(name) == "autoSize" ? "true"
                                                                                            : nullptr;
    });
    captions.back()->Bind(bind);
    captions.back()->SetText(words);
  }
  row.Wake();
  const float small = captions[1]->Layout().size;
  EXPECT_LT(small, captions[0]->SizeThatFits());
  EXPECT_EQ(captions[0]->Layout().size, small);
  captions[1]->object().Parent()->SetActive(false);
  EXPECT_EQ(captions[0]->Layout().size, 36);
}

TEST_F(TextTest, FindsLinksAndCaretsUnderThePointer) {
  text.object().rect.SetSize({1000, 100});
  text.SetText("See <link=\"news\">our news</link> today");
  const auto middleOf = [&](size_t character) {
    const Rect here = text.Caret(character), next = text.Caret(character + 1);
    return Vec2{(here.x + next.x) / 2 - 0.1f, here.Center().y};
  };
  for (size_t i = 0; i < 18; ++i) EXPECT_EQ(text.CaretAt(middleOf(i)), i);
  EXPECT_EQ(text.LinkAt(middleOf(2)), nullptr);
  ASSERT_NE(text.LinkAt(middleOf(5)), nullptr);

  std::string clicked;
  auto& links = text.object().Add<TextLinks>();
  links.clicked.Add([&](const std::string& link) { clicked = link; });
  Pointer pointer;
  pointer.position = text.object().rect.ToWorld().Point(middleOf(5)).Flat();
  links.OnPointerClick(pointer);
  EXPECT_EQ(clicked, "news");
}

TEST_F(TextTest, NamesOfEveryScriptAreRead) {
  text.object().rect.SetSize({1000, 100});
  for (const char* name : {"Ёж", "שלום", "سلام", "魚", "サメ", "상어", "ปลา", "🐟", "😀"}) {
    text.SetText(name);
    for (const auto& character : text.Layout().characters)
      EXPECT_TRUE(character.blank || text.HasGlyph(character.code)) << name;
  }
  text.SetText("a שלום (b)");
  const auto& letters = text.Layout().characters;
  EXPECT_LT(letters[0].x, letters[5].x);
  EXPECT_LT(letters[5].x, letters[2].x) << "the last letter of the word is the leftmost";
  EXPECT_LT(letters[2].x, letters[8].x);

  text.SetText("سلام");  // four letters, the middle two as one
  const auto& joined = text.Layout().characters;
  EXPECT_EQ(std::ranges::count(joined, true, &TextLayout::Character::blank), 1);
  EXPECT_NE(joined[0].code, U'س');
}

TEST_F(TextTest, DrawsLettersInOneCommandAFaceAtTheSizeOfTheScreen) {
  text.object().rect.SetSize({1000, 100});
  text.SetText("Ab <b>cd</b>");
  const DisplayList whole = Drawn();
  EXPECT_EQ(whole.commands.size(), 2u);
  EXPECT_EQ(whole.quads.size(), 4u);
  // Twice the pixels, twice the glyphs: not the same ones stretched.
  EXPECT_EQ(Drawn(2).quads.size(), 4u);
  const DisplayList sharp = Drawn(2);
  EXPECT_NEAR(sharp.commands[0].transform.m[0], 1, 0.001f);
  EXPECT_GT(sharp.quads[0].rect.height, whole.quads[0].rect.height * 1.6f);

  text.maxVisibleCharacters = 4;  // the space counts
  EXPECT_EQ(Drawn().quads.size(), 3u);
  text.look.outlineWidth = 2;
  text.look.shadowColor = Color::Black();
  EXPECT_EQ(Drawn().quads.size(), 9u);
}

TEST_F(TextTest, TheAuditMeasuresWhatTimeMakesOfIt) {
  const auto words = [](int64_t left) { return left < 3600 ? "1 min" : "11 h 11 min"; };
  Restyle([](TextStyle& style) { style.wrap = false; });
  text.SetText({60, words});
  text.object().rect.SetSize({text.PreferredWidth() + 30, 200});
  ASSERT_EQ(ScreenAudit::Faults().size(), 1);
  EXPECT_NE(ScreenAudit::Faults()[0].find("00 h 00 min"), std::string::npos) << ScreenAudit::Faults()[0];
  EXPECT_EQ(text.GetText(), "1 min");
  text.SetText({60, words, 3599});  // there is never more time left
  EXPECT_TRUE(ScreenAudit::Faults().empty());
}

TEST_F(TextTest, KnowsItsGlyphsAndLivesWithoutAFont) {
  EXPECT_TRUE(text.HasGlyph(U'é'));
  EXPECT_FALSE(text.HasGlyph(U'\U0010FFFD'));
  text.SetText("still here");
  text.SetFont("no such font");
  EXPECT_EQ(Drawn().quads.size(), 9u);
}

}  // namespace
