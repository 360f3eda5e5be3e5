#include "engine/ui/ScrollView.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Rasterizer.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Screen.h"

namespace {

struct ScrollViewTest : testing::Test {
  World world{{1000, 1000}};
  Object& box = world.Root().AddChild("box");
  Object& content = box.AddChild("content");

  ScrollViewTest() {
    box.rect.SetSizeDelta({400, 500});
    content.rect.SetSizeDelta({400, 1200});
  }
  static float Top(const Object& object) { return object.rect.WorldRect().Bottom(); }
};

TEST_F(ScrollViewTest, ShowsEachPartOfItsContent) {
  auto& view = box.Add<ScrollView>();
  Object& low = content.AddChild("low");
  low.rect.SetSizeDelta({100, 100});
  low.rect.SetAnchors({0.5f, 0}, {0.5f, 0});
  low.rect.SetAnchoredPosition({0, 50});
  world.Step(0.01);
  EXPECT_FLOAT_EQ(Top(content), Top(box));
  view.SetScrollPosition({0, 9999});
  EXPECT_FLOAT_EQ(view.ScrollPosition().y, 700);
  EXPECT_FLOAT_EQ(Top(low), Top(box) - 400);
  Pointer mouse;
  view.OnWheel(mouse, {0, 1});
  EXPECT_LT(view.ScrollPosition().y, 700);
  view.ScrollTo({0, 100}, 0.2);
  world.Run(0.3);
  EXPECT_NEAR(view.ScrollPosition().y, 100, 0.001);
  view.ScrollIntoView(low, 0.2);
  world.Run(0.3);
  EXPECT_NEAR(view.ScrollPosition().y, 700, 0.001);

  content.rect.SetHeight(2000);  // grows at its end
  EXPECT_NEAR(Top(content), Top(box) + 700, 0.001);
  content.rect.SetHeight(300);
  world.Run(2);
  EXPECT_FLOAT_EQ(view.ScrollPosition().y, 0);
}

TEST_F(ScrollViewTest, LeavesDragsOfTheOtherDirectionToItsParent) {
  auto& view = box.Add<ScrollView>();
  Pointer sideways{.position = {30, 10}}, upwards{.position = {10, 30}};
  EXPECT_FALSE(view.OnBeginDrag(sideways));
  EXPECT_TRUE(view.OnBeginDrag(upwards));
  Pointer second{.id = 1, .position = {0, 30}, .delta = {0, 500}};
  EXPECT_FALSE(view.OnBeginDrag(second));
  view.OnDrag(second);
  EXPECT_EQ(view.ScrollPosition().y, 0);
  upwards.delta = {0, 40};
  view.OnDrag(upwards);
  EXPECT_EQ(view.ScrollPosition().y, 40);
}

TEST_F(ScrollViewTest, FingersReachTheRightOneOfTwoNestedViews) {
  auto& outer = box.Add<ScrollView>();
  outer.horizontal = true;
  outer.vertical = false;
  content.rect.SetSizeDelta({1200, 500});
  Object& page = content.AddChild("page");
  page.rect.Stretch();
  page.AddChild("text").rect.SetSizeDelta({1200, 2000});
  auto& inner = page.Add<ScrollView>();
  world.Step(0.01);

  Screen& screen = world.Get<Screen>();
  const auto drag = [&](Vec2 way) {  // y down, as the device counts
    const Vec2 start{500, 500};
    screen.Handle({.type = InputEvent::Type::PointerDown, .position = start});
    for (const float part : {0.25f, 1.0f})
      screen.Handle({.type = InputEvent::Type::PointerMove, .position = start + way * part});
    screen.Handle({.type = InputEvent::Type::PointerUp, .position = start + way});
  };
  drag({-200, 30});
  EXPECT_FLOAT_EQ(outer.ScrollPosition().x, 200);
  EXPECT_EQ(inner.ScrollPosition().y, 0);
  drag({30, -200});
  EXPECT_FLOAT_EQ(outer.ScrollPosition().x, 200);
  EXPECT_FLOAT_EQ(inner.ScrollPosition().y, 200);
}

TEST_F(ScrollViewTest, FadesOnlyWhereMoreLiesBeyondTheEdge) {
  auto& view = box.Add<ScrollView>();
  content.Add<Panel>().SetFill(Color::White());
  Screen& screen = world.Get<Screen>();
  const auto alphaAt = [&](int fromTop) {
    world.Step(0.01);
    DisplayList list;
    screen.Record(list);
    FrameBuffer frame;
    frame.Resize(1000, 1000);
    Rasterizer().Draw(list, frame);
    return frame.At(500, 250 + fromTop) & 0xFF;
  };
  EXPECT_EQ(alphaAt(2), 0xFFu);
  EXPECT_LT(alphaAt(495), 0x40u);
  view.SetScrollPosition({0, 300});
  EXPECT_LT(alphaAt(2), 0x40u);
  EXPECT_EQ(alphaAt(250), 0xFFu);
}

}  // namespace
