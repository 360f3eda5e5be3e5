#include "engine/ui/Templates.h"

#include "engine/core/Binder.h"
#include "engine/ui/AssetFolder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"

namespace {

struct Sign : Component {
  std::string words;
  float size = 0;
  void Bind(Binder& bind) override { bind.Value("words", words).Value("letters", size); }
};

struct ShopPopup : Component {
  Ref<Sign> title;
  Ref<Object> buyButton;
  int bought = 0;
  bool titleReadyWhenBound = false, awakeSawParts = false;
  void Bind(Binder& bind) override {
    bind("title", title)("buyButton", buyButton);
    bind.Action("Buy", &ShopPopup::Buy);
    titleReadyWhenBound = title->words == "Shop";
  }
  void Awake() override { awakeSawParts = title && object().Child("footer"); }
  void Buy() { ++bought; }
};

struct Keys : Component, ReadsMarkup {
  std::vector<std::string> times;
  void Read(const Markup& markup) override {
    for (auto& key : markup.children) times.push_back(*key.Find("at"));
  }
};

struct TemplatesTest : testing::Test {
  TemplatesTest() {
    ComponentTypes::Add<Sign>();
    ComponentTypes::Add<ShopPopup>();
    ComponentTypes::Add<Keys>();
  }
  std::string ErrorOf(const std::string& layout) {
    AssetFolder assets({{"templates/Broken.xml", layout},
                        {"templates/Loop.xml", "<Object><Template src='Loop'/></Object>"}});
    try {
      Templates::Create("Broken", world.Root());
    } catch (const std::exception& error) {
      world.Step(0.1);
      EXPECT_EQ(world.Root().ChildCount(), 0u);
      const std::string message = error.what();
      return message.substr(message.rfind('/', message.find(".xml")) + 1);
    }
    return "no error";
  }
  World world;
};

TEST_F(TemplatesTest, ALayoutBecomesObjectsWithTheirClassBound) {
  AssetFolder assets(
      {{"theme.xml", R"(<theme><values big="72"/>
      <Sign letters="40"/>
      <Sign style="heading" letters="$big" words="none" width="300"/>
      <Sign style="title" like="heading" words="Title"/></theme>)"},
       {"templates/Popups/ShopPopup.xml", R"(<Object anchor="bottom" size="600 400" position="0 20">
  <Object margin="10 20 30 40"><Sign id="title" style="heading" words="Shop"/></Object>
  <Object id="buyButton" click="Buy" active="false"/>
  <Keys><Key at="0.5"/><Key at="1"/></Keys>
  <Template src="parts/footer" id="footer" anchor="0 0 1 0.5" tag="low"/>
</Object>)"},
       {"templates/Parts/Footer.xml", R"(<Sign style="title" anchor="center"><Object/></Sign>)"}});
  auto& popup = Templates::Create<ShopPopup>("Prefabs/popups/SHOPPOPUP", world.Root());
  EXPECT_TRUE(popup.titleReadyWhenBound);
  EXPECT_TRUE(popup.awakeSawParts);
  EXPECT_EQ(popup.title->size, 72);
  EXPECT_EQ(popup.title->object().rect.Width(), 300);
  EXPECT_EQ(popup.object().Get<Keys>()->times, (std::vector<std::string>{"0.5", "1"}));
  EXPECT_FALSE(popup.buyButton->ActiveSelf());
  EXPECT_TRUE(popup.buyButton->Fire("click"));
  EXPECT_EQ(popup.bought, 1);

  EXPECT_EQ(popup.object().rect.WorldRect(), (Rect{240, 20, 600, 400}));
  EXPECT_EQ(popup.object().FirstChild()->rect.WorldRect(), (Rect{250, 60, 560, 340}));
  Object& footer = *popup.object().Child("footer");
  EXPECT_EQ(footer.tag, "low");
  EXPECT_EQ(footer.Get<Sign>()->words, "Title");
  EXPECT_EQ(footer.ChildCount(), 1u);
  EXPECT_EQ(footer.rect.AnchorMax(), (Vec2{1, 0.5f}));

  EXPECT_NE(&Templates::Create("Popups/ShopPopup", popup.object()), &popup.object());
}

TEST_F(TemplatesTest, BlanksOfATemplateAreFilledWhereItIsUsed) {
  AssetFolder assets(
      {{"templates/Tile.xml", R"(<Object><Sign words="{label:none} {0}" letters="{size:30}"/></Object>)"},
       {"templates/Wide.xml", R"(<Object><Template src="Tile" label="wide {label}"/></Object>)"},
       {"templates/All.xml", R"(<Object>
  <Template src="Tile" label="Cards" size="40"/>
  <Template src="Tile"/>
  <Template src="Wide" label="Decks"/></Object>)"}});
  std::vector<std::string> made;
  for (const Sign* sign : Templates::Create("All", world.Root()).GetAllInChildren<Sign>())
    made.push_back(fmt::format("{} {}", sign->words, sign->size));
  EXPECT_EQ(made, (std::vector<std::string>{"Cards {0} 40", "none {0} 30", "wide Decks {0} 30"}));
}

TEST_F(TemplatesTest, ErrorsNameFileLineAndCause) {
  const std::pair<const char*, const char*> cases[] = {
      {"<Object>\n<Sing/></Object>", "Broken.xml:2: there is no element 'Sing'"},
      {"<Object>\n\n<Sign wrods='x'/></Object>", "Broken.xml:3: Sign has no attribute 'wrods'"},
      {"<Sign letters='big'/>", "Broken.xml:1: letters=\"big\": expected a number"},
      {"<Sign style='loud'/>", "Broken.xml:1: the theme has no Sign style 'loud'"},
      {"<Object\nclick='Go'/>", "Broken.xml:1: click=\"Go\": no class around it has that action"},
      {"<Object components='ShopPopup'>\n</Object>",
       "Broken.xml:1: ShopPopup needs a part named 'title' below 'Broken'"},
      {"<Object components='ShopPopup'>\n<Object id='title'/></Object>",
       "Broken.xml:1: 'title' is to be a Sign, but has: nothing"},
      {"<Object>\n<Template src='Loop'/></Object>", "Loop.xml:1: the template 'Loop' contains itself"},
      {"<Object anchor='1 2 3'/>", "Broken.xml:1: anchor=\"1 2 3\" has 3 numbers"},
      {"<Object>\n<Sign></Object>", "Broken.xml:2: Start-end tags mismatch"},
  };
  for (auto& [layout, message] : cases) {
    EXPECT_EQ(ErrorOf(layout), message);
  }
}

TEST_F(TemplatesTest, ScenesComeFromTheirFolder) {
  AssetFolder assets({{"scenes/Home.xml", "<Object><Sign id='hello' words='hi'/></Object>"}});
  Templates::InstallScenes(world);
  EXPECT_FALSE(world.scenes.Exists("Nowhere"));
  world.scenes.Load("Home");
  world.Step(0.1);
  ASSERT_TRUE(world.Find("hello"));
  EXPECT_EQ(world.Find("hello")->rect.Size(), world.ScreenSize());
}

}  // namespace
