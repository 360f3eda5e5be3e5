#include "engine/core/World.h"
#include "engine/ui/AssetFolder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/LayoutGroups.h"
#include "engine/ui/Screen.h"
#include "engine/ui/SizeFitters.h"
#include "engine/ui/Templates.h"

namespace {

// As tall as a paragraph of the given area would be at its width.
struct Paragraph : Component, LayoutSource {
  Length Wish(int axis) const override {
    return {.preferred = axis == 0 ? 600 : 60000 / std::max(1.0f, object().rect.Width())};
  }
};

using Place = std::array<float, 4>;

struct LayoutTest : testing::Test {
  LayoutTest() { ComponentTypes::Add<Paragraph>(); }
  World world;
  Screen& screen = world.Get<Screen>();

  Object& Make(const std::string& layout) {
    AssetFolder assets({{"templates/Made.xml", layout}});
    Object& made = Templates::Create("Made", world.Root());
    Layout::RebuildNow(made);
    return made;
  }
  // From the top left of the object: x, y, width, height.
  static std::vector<Place> Places(const Object& object) {
    const Rect outer = object.rect.WorldRect();
    std::vector<Place> places;
    for (auto& child : object.Children()) {
      const Rect rect = child->rect.WorldRect();
      places.push_back({std::round(rect.x - outer.x), std::round(outer.Bottom() - rect.Bottom()),
                        std::round(rect.width), std::round(rect.height)});
    }
    return places;
  }
};

TEST_F(LayoutTest, GroupsPlaceTheirChildren) {
  const struct {
    const char* layout;
    std::vector<Place> places;
  } cases[] = {
      {R"(<Object size="300 400" layout="column" spacing="10" padding="20 5" align="top">
            <Object height="50"/><Object size="100 60"/><Object active="false"/><Object size="9 9" ignoreLayout="true" anchor="topLeft"/>
          </Object>)",
       {{20, 5, 260, 50}, {100, 65, 100, 60}, {0, 0, 300, 400}, {0, 0, 9, 9}}},
      {R"(<Object size="300 100" layout="row" reversed="true" align="right">
            <Object width="50"/><Object width="60"/></Object>)",
       {{250, 0, 50, 100}, {190, 0, 60, 100}}},
      {R"(<Object size="300 100" layout="row">
            <Object width="50"/><Object grow="1"/><Object grow="2" width="10"/></Object>)",
       {{0, 0, 50, 100}, {50, 0, 80, 100}, {130, 0, 170, 100}}},
      {R"(<Object size="90 100" layout="row"><Object width="60" minSize="40 0"/><Object width="60"/></Object>)",
       {{0, 0, 53, 100}, {53, 0, 38, 100}}},
      {R"(<Object size="230 300" layout="grid" cellSize="100 50" spacing="10 20" align="topLeft">
            <Object/><Object/><Object/></Object>)",
       {{0, 0, 100, 50}, {110, 0, 100, 50}, {0, 70, 100, 50}}},
      {R"(<Object size="400 300"><Object aspect="1" aspectMode="inside"/><Object aspect="2" aspectMode="around"/>
            <Object anchor="top" width="100" aspect="0.5"/></Object>)",
       {{50, 0, 300, 300}, {-100, 0, 600, 300}, {150, 0, 100, 200}}},
  };
  for (auto& [layout, places] : cases) EXPECT_EQ(Places(Make(layout)), places) << layout;
}

TEST_F(LayoutTest, HeightFollowsContentWhoseHeightFollowsTheWidth) {
  Object& popup = Make(R"(<Object anchor="wideTop" margin="40" layout="column" fit="height" padding="10">
    <Object layout="row" id="line"><Object components="Paragraph" grow="1"/><Object width="380"/></Object>
    <Object height="100"/></Object>)");
  EXPECT_FLOAT_EQ(popup.rect.Height(), 220);
  EXPECT_FLOAT_EQ(popup.Find("line")->rect.Height(), 100);

  screen.SetPixels({1280, 1920});
  world.Step(0.1);
  EXPECT_EQ(popup.rect.Width(), 1200);
  EXPECT_NEAR(popup.rect.Height(), 20 + 100 + 60000.0 / 800, 0.1);
  popup.Child(1).SetActive(false);
  Layout::RebuildNow(popup);
  EXPECT_NEAR(popup.rect.Height(), 20 + 60000.0 / 800, 0.1);
}

TEST_F(LayoutTest, OnlyWhatChangedIsLaidOut) {
  struct Counter : Arranger {
    int count = 0;
    void Arrange(int axis) override { count += axis; }
  };
  Object& a = world.Root().AddChild("a");
  Object& b = world.Root().AddChild("b");
  auto& counter = a.Add<Counter>();
  world.Step(0.1);
  const int before = counter.count;
  b.rect.SetSize({5, 5});
  b.rect.SetAnchoredPosition({5, 5});
  world.Step(0.1);
  EXPECT_EQ(counter.count, before);
  a.AddChild("c").rect.SetWidth(7);
  world.Step(0.1);
  EXPECT_GT(counter.count, before);
}

TEST_F(LayoutTest, TheSafeAreaFollowsTheDevice) {
  Object& area = Make(R"(<Object components="SafeArea"/>)");
  screen.SetPixels({540, 960});
  screen.SetSafeInsets({.top = 40, .bottom = 10});
  world.Step(0.1);
  EXPECT_EQ(area.rect.WorldRect(), (Rect{0, 20, 1080, 1820}));

  screen.KeepStripFree(60);
  screen.Handle({.type = InputEvent::Type::PointerDown, .position = {100, 100}});
  world.Run(1, 0.1);
  EXPECT_EQ(area.rect.Height(), 1820) << "nothing moves under a finger";
  screen.Handle({.type = InputEvent::Type::PointerUp, .position = {100, 100}});
  world.Run(1, 0.1);
  EXPECT_EQ(area.rect.Height(), 1760);
}

}  // namespace
