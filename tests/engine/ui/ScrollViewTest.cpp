#include "engine/ui/ScrollView.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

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

}  // namespace
