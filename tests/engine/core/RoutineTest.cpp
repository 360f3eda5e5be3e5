/*
 * Checks when routines run, wait, end and fail by moving a world's clock by hand. Sleeper's
 * routines append a number to steps as they pass each point, so a test compares that list after a
 * step to learn what ran and in which order. The fixture makes a fresh world with one sleeper
 * below its root for each test, so nothing carries over.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace {

struct Sleeper : Component {
  std::vector<int> steps;
  bool open = false;

  Routine Inner() {
    steps.push_back(2);
    co_await Seconds(0.5);
    steps.push_back(3);
  }
  Routine Outer() {
    steps.push_back(1);
    co_await Inner();
    co_await Until([this] { return open; });
    steps.push_back(4);
    co_await NextFrame();
    steps.push_back(5);
  }
  Routine Impatient() {
    co_await Until([this] { return open; }, 0.5);
    steps.push_back(8);
  }
  Routine Holding(std::shared_ptr<int>) { co_await NextFrame(); }
  Routine Failing() {
    co_await NextFrame();
    throw std::runtime_error("broken");
  }
  Routine Careful() {
    try {
      co_await Failing();
    } catch (const std::runtime_error&) {
      steps.push_back(9);
    }
  }
  Routine HidesItself() {
    object().SetActive(false);
    steps.push_back(6);  // goes on to its next wait
    co_await NextFrame();
    steps.push_back(7);
  }
};

struct RoutineTest : testing::Test {
  World world;
  Sleeper& sleeper = world.Root().AddChild("sleeper").Add<Sleeper>();
};

TEST_F(RoutineTest, WaitsForTimeConditionsAndOthers) {
  const RoutineHandle handle = sleeper.StartRoutine(sleeper.Outer());
  EXPECT_EQ(sleeper.steps, (std::vector{1, 2}));
  world.Step(0.4);
  EXPECT_EQ(sleeper.steps.size(), 2u);
  sleeper.SetEnabled(false);  // routines go on
  world.Step(0.2);
  EXPECT_EQ(sleeper.steps.back(), 3);
  // The outer routine now waits for open, so even a whole second adds no step.
  world.Step(1);
  sleeper.open = true;
  world.Step(0.1);
  EXPECT_EQ(sleeper.steps.back(), 4);
  EXPECT_TRUE(handle.Running());
  // A step of zero length is still a frame, and that is all NextFrame waits for.
  world.Step(0);
  EXPECT_EQ(sleeper.steps.back(), 5);
  EXPECT_FALSE(handle.Running());
}

TEST_F(RoutineTest, WaitsForAConditionOnlySoLong) {
  sleeper.StartRoutine(sleeper.Impatient());
  world.Step(0.4);
  EXPECT_TRUE(sleeper.steps.empty());
  // 0.4 + 0.1 reaches the limit of 0.5 with open still false; the routine then simply goes on,
  // without an exception.
  world.Step(0.1);
  EXPECT_EQ(sleeper.steps, (std::vector{8}));
  sleeper.StartRoutine(sleeper.Impatient());
  sleeper.open = true;
  world.Step(0.1);
  EXPECT_EQ(sleeper.steps, (std::vector{8, 8}));
}

TEST_F(RoutineTest, EndWithTheirObject) {
  // Starting runs a routine up to its first wait, so 1 and 2 are recorded before Stop; 3 never
  // follows.
  sleeper.StartRoutine(sleeper.Outer()).Stop();
  sleeper.StartRoutine(sleeper.HidesItself());
  world.Run(1);
  EXPECT_EQ(sleeper.steps, (std::vector{1, 2, 6}));
  EXPECT_FALSE(sleeper.StartRoutine(sleeper.Outer()).Running());  // hidden: refused
  EXPECT_TRUE(world.routines.Idle());
}

TEST_F(RoutineTest, WhatOneHeldIsGoneAtItsEnd) {
  const auto held = std::make_shared<int>();
  const RoutineHandle handle = sleeper.StartRoutine(sleeper.Holding(held));
  // The handle outlives the routine, yet the shared pointer passed as its parameter must be
  // released, leaving only the test's own.
  world.Step(0.1);
  EXPECT_FALSE(handle.Running());
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(RoutineTest, AnErrorReachesWhoeverAwaitsItAndEndsNothingElse) {
  sleeper.StartRoutine(sleeper.Careful());
  // Nobody awaits this one, so its exception has to end there: it must neither leave Step nor keep
  // Careful from recording 9.
  sleeper.StartRoutine(sleeper.Failing());
  world.Step(0.1);
  EXPECT_EQ(sleeper.steps, (std::vector{9}));
}

TEST_F(RoutineTest, TimersRepeatAndEndWithTheirOwner) {
  int once = 0, often = 0;
  Timer search = sleeper.After(0.5, [&] { ++once; });
  const Timer blink = sleeper.Every(0.1, 0.25, [&] { ++often; });
  world.Step(0.4);
  EXPECT_EQ(once, 0);
  EXPECT_TRUE(search.Pending());
  world.Step(0.2);
  EXPECT_EQ(once, 1);
  EXPECT_FALSE(search.Pending());
  search = sleeper.After(0.5, [&] { once = 100; });
  // Assigning an empty timer cancels the pending one, so once stays 1 instead of becoming 100.
  search = {};
  world.Step(1);
  EXPECT_EQ(once, 1);
  sleeper.object().Destroy();
  // Read after Destroy, so that any later call would show as a difference.
  const int before = often;
  world.Step(1);
  EXPECT_EQ(often, before);
}

}  // namespace
