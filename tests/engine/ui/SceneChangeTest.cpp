#include "engine/ui/SceneChange.h"

#include <gtest/gtest.h>

#include "engine/ui/Panel.h"
#include "engine/ui/ScreenPainter.h"

namespace {

struct SceneChangeTest : testing::Test {
  static constexpr uint32_t red = 0xffff0000, blue = 0xff0000ff;
  World world;
  SceneChange& change = world.Get<SceneChange>();
  ScreenPainter painter{world};

  SceneChangeTest() {
    world.scenes.exists = [](const std::string&) { return true; };
    world.scenes.build = [](const std::string& name, Object& root) {
      root.Add<Panel>().shape.fill = Fill::Plain(Color::Hex(name));
    };
    painter.Resize({108, 192});
    world.scenes.Load("#FF0000");
    world.Step(0.02);
    EXPECT_EQ(Seen(), red) << "nothing was shown before";
  }
  uint32_t Seen() {
    painter.Record();
    painter.Paint();
    return painter.Seen().At(50, 90);
  }
  uint32_t Next() {
    world.Step(0.02);
    return Seen();
  }
};

TEST_F(SceneChangeTest, TheOldScreenStaysUntilTheNewOneIsCompleteThenOneFadesIntoTheOther) {
  world.scenes.Load("#0000FF");
  for (int frame = 0; frame < 10; ++frame) {
    EXPECT_EQ(Next(), red);
    change.StillWaiting();
  }
  while (change.Covers()) EXPECT_EQ(Next(), red);
  uint32_t before = 0;
  for (int frame = 0; frame < 9; ++frame) {
    const uint32_t now = Next() & 0xff;
    EXPECT_GT(now, before);
    before = now;
  }
  Next();
  EXPECT_EQ(Next(), blue);
}

TEST_F(SceneChangeTest, WhatNeverComesIsWaitedForOnlyAWhile) {
  world.scenes.Load("#0000FF");
  for (int frame = 0; frame < 70; ++frame) {
    Next();
    change.StillWaiting();
  }
  EXPECT_EQ(Next(), blue);
}

TEST_F(SceneChangeTest, ScenesChangeAtOnceWhileNobodyLooks) {
  world.Run(1);
  world.scenes.Load("#0000FF");
  EXPECT_EQ(Next(), blue);
}

}  // namespace
