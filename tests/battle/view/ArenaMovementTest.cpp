#include "battle/view/effects/ArenaWindTweens.h"
#include "battle/view/effects/UICameraZoom.h"
#include "engine/core/Tweens.h"
#include "services/TestWorld.h"

namespace {

struct ArenaMovementTest : testing::Test, TestWorld {
  Object& arena = world->Root().AddChild("arena");
};

TEST_F(ArenaMovementTest, TheZoomStaysInItsRangeAndReturnsToTheStart) {
  Object& layer = arena.AddChild("layer");
  layer.rect.SetAnchoredPosition({10, 20});
  auto& zoom = arena.Add<UICameraZoom>();
  zoom.gameContainer = arena;
  zoom.movementContainers = {layer};
  zoom.zoomFactor = 1.5f;
  zoom.offset = {0, 100};
  Wait(0.1);
  const auto expect = [&](float amount, float scale, float height) {
    zoom.zoomAmount = amount;
    Wait(0.1);
    EXPECT_FLOAT_EQ(arena.rect.LocalScale().x, scale);
    EXPECT_FLOAT_EQ(layer.rect.AnchoredPosition().y, height);
  };
  expect(0.5f, 1.25f, 70);
  expect(7, 1.5f, 120);
  zoom.isDisabled = true;
  expect(0, 1.5f, 120);
  zoom.isDisabled = false;
  expect(-1, 1, 20);
}

TEST_F(ArenaMovementTest, DecorationsLeanAwayFromTheWindAndTheNextGustTakesOver) {
  Object& tree = arena.AddChild("sways");
  tree.rect.SetAngle(5);
  auto& wind = arena.Add<ArenaWindTweens>();
  const size_t before = world->Get<Tweens>().Count();
  for (const auto& [source, way] : {std::pair(Vec3{-100, -100, 0}, -1.0f), {Vec3{-100, 100, 0}, 1.0f}}) {
    wind.ApplyWind(tree.rect.Position() + source, 1);
    Wait(1.1);  // it leans 10 degrees, give or take 7, and has begun to sway by up to 8
    EXPECT_NEAR(std::remainder(tree.rect.Angle() - 5, 360), way * 10 + 4, 11.5f);
    EXPECT_EQ(world->Get<Tweens>().Count(), before + 1);
  }
}

}  // namespace
