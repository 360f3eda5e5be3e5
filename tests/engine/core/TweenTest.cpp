/*
 * Checks easings, single tweens and sequences by stepping a world and comparing the values reached
 * with ones worked out by hand. Most tweens run linearly for one second, so progress equals
 * elapsed time and the expected numbers follow directly. The fixture provides a box object
 * carrying a Lamp component, and tweens may be aimed at either; those on the lamp's place or scale
 * move the box.
 */
#include "engine/core/Tween.h"

#include <gtest/gtest.h>

#include "engine/core/Sequence.h"

namespace {

// Offers the kinds of target the tests need: plain members, a getter with a setter, a colour whose
// alpha Opacity changes, and a routine that awaits a tween.
struct Lamp : Component {
  Color color = Color::White();
  float fill = 0;
  double score = 0;
  float Glow() const { return fill; }
  void SetGlow(float value) { fill = value; }

  std::vector<std::string> story;
  Routine Shine() {
    co_await TweenTo(this, &Lamp::fill, 1, 0.5);
    story.push_back("bright");
  }
};

struct TweenTest : testing::Test {
  World world;
  Object& box = world.Root().AddChild("box");
  Lamp& lamp = box.Add<Lamp>();
  float X() const { return box.rect.AnchoredPosition().x; }
};

TEST_F(TweenTest, EveryEasingStartsAndEndsExactlyAndItsWaysMirrorEachOther) {
  for (const std::string kind : {"Sine", "Quad", "Cubic", "Quart", "Quint", "Back", "Bounce", "Elastic"}) {
    const Easing in = Easing::Named("in" + kind), out = Easing::Named("out" + kind),
                 both = Easing::Named("inOut" + kind);
    for (const Easing& easing : {in, out, both}) {
      EXPECT_EQ(easing(0), 0) << kind;
      EXPECT_EQ(easing(1), 1) << kind;
      // The ends alone could be special cases, so points close to them show that the curve does
      // not jump there.
      EXPECT_NEAR(easing(0.0001f), 0, 0.002) << kind;
      EXPECT_NEAR(easing(0.9999f), 1, 0.002) << kind;
    }
    // For a square curve, in(0.3) is 0.09 and out(0.7) is 1 - 0.3 * 0.3 = 0.91, which add up to 1.
    EXPECT_NEAR(in(0.3f), 1 - out(0.7f), 1e-5) << kind;
    EXPECT_NEAR(both(0.5f), 0.5, 0.001) << kind;
  }
  // The default easing slows towards its end: halfway through the time it has covered 1 - 0.5 *
  // 0.5 = 0.75 of the way.
  EXPECT_FLOAT_EQ(Easing()(0.5f), 0.75f);
  // This easing overshoots its goal before it settles, so values above 1 are right.
  EXPECT_GT(Easing::OutBack(0.7f), 1);
  EXPECT_THROW(Easing::Named("outward"), std::invalid_argument);

  const Easing hill = Easing::Curve({{0, 0}, {0.5f, 2}, {1, 1}});
  EXPECT_FLOAT_EQ(hill(0), 0);
  EXPECT_FLOAT_EQ(hill(0.5f), 2);
  EXPECT_FLOAT_EQ(hill(1), 1);
}

TEST_F(TweenTest, OneOfNoLengthActsAtOnce) {
  bool complete = false;
  TweenTo(box, Property::AnchoredX, 20, 0).OnComplete([&] { complete = true; });
  // Even without length it counts as running until the next step, which leaves time to attach
  // callbacks.
  EXPECT_TRUE(IsTweening(box));
  world.Step(0.1);
  EXPECT_EQ(X(), 20);
  EXPECT_TRUE(complete);
  EXPECT_FALSE(IsTweening(box));
}

TEST_F(TweenTest, ChangesPlacesMembersAndGettersWithSetters) {
  box.rect.SetAnchoredPosition({10, 0});
  TweenTo(box, Property::AnchoredX, 20, 1).Ease(Easing::Linear);
  TweenTo(lamp, Property::AnchoredY, 8, 1).Ease(Easing::Linear);  // both axes at once
  TweenTo(lamp, Property::Scale, 3, 1).Ease(Easing::Linear);
  TweenTo(lamp, Property::Opacity, 0, 1).Ease(Easing::Linear);
  // A float near a billion moves in steps of 64, so the exact end value below is reached only if
  // the tween works in the member's own type, double.
  TweenTo(&lamp, &Lamp::score, 1'000'000'007, 1).Ease(Easing::Linear);
  TweenTo(Ref<Lamp>(lamp), &Lamp::Glow, &Lamp::SetGlow, 4, 1).Ease(Easing::Linear);
  int counted = 0;
  TweenValue(lamp, 100, 300, 1, [&](int value) { counted = value; }).Ease(Easing::Linear);
  world.Step(0.5);
  // Half of 10 to 20 is 15, and half of 0 to 8 is 4. Each tween may write its own axis only, or
  // one would undo the other.
  EXPECT_EQ(box.rect.AnchoredPosition(), (Vec2{15, 4}));
  EXPECT_EQ(box.rect.LocalScale(), (Vec3{2, 2, 2}));
  EXPECT_FLOAT_EQ(lamp.color.a, 0.5f);
  EXPECT_FLOAT_EQ(lamp.fill, 2);
  EXPECT_EQ(counted, 200);
  // Far past the end, values must stop exactly at their goals, and finished tweens must no longer
  // be counted.
  world.Step(9);
  EXPECT_EQ(lamp.score, 1'000'000'007);
  EXPECT_EQ(counted, 300);
  EXPECT_EQ(world.Get<Tweens>().Count(), 0u);
}

TEST_F(TweenTest, TurnsTheShortWayTheLongWayOrOn) {
  const auto halfWay = [&](auto property, float to, bool relative) {
    box.rect.SetAngle(350);
    Tween tween = TweenTo(box, property, to, 1).Ease(Easing::Linear);
    if (relative) tween.Relative();
    world.Step(0.5);
    // Without this the tween would go on turning the box during the next call.
    tween.Kill();
    // The small addition makes an angle just below 360 wrap to about 0 instead of staying near
    // 359.99.
    return std::fmod(box.rect.Angle() + 0.001f, 360.0f);
  };
  // From 350 to 10 the short way is 20 degrees on, so halfway is 360, or 0. The long way is 340
  // back, so halfway is 350 - 170 = 180. A relative turn of 900 keeps its full turns: halfway is
  // 350 + 450 = 800, or 80.
  EXPECT_NEAR(halfWay(Property::Rotation, 10, false), 0, 0.01);
  EXPECT_NEAR(halfWay(Property::RotationLongWay, 10, false), 180, 0.01);
  EXPECT_NEAR(halfWay(Property::Rotation, 720 + 180, true), (350 + 450) % 360, 0.01);
}

TEST_F(TweenTest, WaitsLoopsAndTells) {
  std::string told;
  TweenTo(box, Property::AnchoredX, 10, 1)
      .Ease(Easing::Linear)
      .Delay(0.5)
      .Loops(2, Loop::ThereAndBack)
      .OnStart([&] { told += "start "; })
      .OnComplete([&] { told += "end"; });
  world.Step(0.4);
  EXPECT_EQ(told, "");
  box.rect.SetAnchoredPosition({2, 0});  // read when the delay is over
  // One second in all, less the delay of 0.5, is half of the way from 2 to 10, so 6. A second
  // later it is halfway back, again 6, and the last step ends at the start, 2.
  world.Step(0.6);
  EXPECT_FLOAT_EQ(X(), 6);
  world.Step(1);
  EXPECT_FLOAT_EQ(X(), 6);
  world.Step(1);
  EXPECT_FLOAT_EQ(X(), 2);
  EXPECT_EQ(told, "start end");

  box.rect.SetAnchoredPosition({0, 0});
  // Each round begins where the last one ended, so five rounds of 10 give 50. Whole rounds make
  // the easing irrelevant.
  Tween steps = TweenTo(box, Property::AnchoredX, 10, 1).Loops(Tween::Endless, Loop::AddUp);
  world.Run(5, 0.25);
  EXPECT_FLOAT_EQ(X(), 50);
  world.Step(0.25);
  // An endless tween has no final end, so completing it finishes the round under way: 50 + 10 =
  // 60.
  steps.Complete();
  EXPECT_FLOAT_EQ(X(), 60);
  EXPECT_FALSE(steps.Alive());
}

TEST_F(TweenTest, PausesRewindsAndGoesBackwards) {
  Tween tween = TweenTo(box, Property::AnchoredX, 10, 1).Ease(Easing::Linear);
  world.Step(0.3);
  tween.Pause();
  EXPECT_FALSE(tween.Playing());
  // Paused time does not count: x stays at the 3 reached after 0.3 seconds.
  world.Step(5);
  EXPECT_FLOAT_EQ(X(), 3);
  tween.Play();
  world.Step(5);
  EXPECT_FLOAT_EQ(X(), 10);
  // The tween has reached its end, yet its handle can still run it back: 10 - 2.5 = 7.5.
  tween.PlayBackwards();
  world.Step(0.25);
  EXPECT_FLOAT_EQ(X(), 7.5);
  // Sets the value back at once, before any step, and runs forwards again although it was going
  // backwards.
  tween.Restart();
  EXPECT_FLOAT_EQ(X(), 0);
  world.Step(0.5);
  EXPECT_FLOAT_EQ(X(), 5);
}

TEST_F(TweenTest, EndsWithItsTargetAndIsKilledByTarget) {
  Object& other = world.Root().AddChild("other");
  int calls = 0;
  TweenTo(other, Property::AnchoredX, 10, 1).OnComplete([&] { ++calls; });
  other.Destroy();
  // Killing by object includes tweens of its components, so this one ends itself in the middle of
  // its own update, along with the one on the box. Its OnComplete must not run.
  TweenTo(lamp, Property::AnchoredX, 10, 1).OnUpdate([&] { KillTweens(box); }).OnComplete([&] { ++calls; });
  TweenTo(box, Property::AnchoredY, 10, 1);
  world.Step(0.1);
  EXPECT_FALSE(IsTweening(box));
  world.Step(5);
  EXPECT_EQ(calls, 0);
  EXPECT_LT(X(), 10);

  TweenTo(box, Property::AnchoredY, 10, 1);
  KillTweens(lamp);  // a component's own only
  EXPECT_TRUE(IsTweening(box));
  Ref<Object> nobody;
  // A reference to nothing is accepted as a target, and completing such a tween must do no harm.
  TweenTo(nobody, Property::AnchoredX, 1, 1).Delay(1).Complete();
}

TEST_F(TweenTest, RoutinesAwaitThem) {
  lamp.StartRoutine(lamp.Shine());
  world.Run(0.45);
  EXPECT_TRUE(lamp.story.empty());
  world.Run(0.2);
  EXPECT_EQ(lamp.story.size(), 1u);
}

TEST_F(TweenTest, PunchAndShakeComeBackToWhereTheyBegan) {
  box.rect.SetAnchoredPosition({5, 5});
  Punch(box, Property::Scale, {0.4f, 0.4f, 0}, 1, 2, 0.35f);
  Shake(box, Property::AnchoredPosition, {10, 10}, 1);
  float largest = 1, farthest = 0;
  // 59 steps of a sixtieth stay just short of the full second, so both effects are still running
  // when the extremes are measured.
  for (int i = 0; i < 59; ++i) {
    world.Step(1 / 60.0);
    largest = std::max(largest, box.rect.LocalScale().x);
    farthest = std::max(farthest, (box.rect.AnchoredPosition() - Vec2{5, 5}).Length());
  }
  EXPECT_NEAR(largest, 1.4, 0.01);
  EXPECT_GT(farthest, 5);
  // The vector (10, 10) is about 14.1 long, which bounds the shake; 15 leaves some room.
  EXPECT_LE(farthest, 15);
  world.Step(0.1);
  // Compared exactly, since repeated effects would otherwise let the box drift away from its
  // place.
  EXPECT_EQ(box.rect.LocalScale(), (Vec3{1, 1, 1}));
  EXPECT_EQ(box.rect.AnchoredPosition(), (Vec2{5, 5}));
}

TEST_F(TweenTest, SequencesOrderTweensCallsAndPauses) {
  std::string told;
  // The text pointer is captured by value because the parameter is gone when the callback runs;
  // told outlives the sequence's steps.
  const auto tell = [&](const char* what) { return [&told, what] { told += what; }; };
  // One round lasts 2.5 seconds: a at 0, x from 0 to 10 until 1 with y joined until 0.5, a pause
  // until 1.5, x from 10 to 30 until 2.5, then z. CallAt places q at 0.25 although it is added
  // late.
  Tween sequence = Sequence(lamp)
                       .Call(tell("a"))
                       .Append(TweenTo(box, Property::AnchoredX, 10, 1).Ease(Easing::Linear))
                       .Join(TweenTo(box, Property::AnchoredY, 10, 0.5))
                       .Interval(0.5)
                       .Append(TweenTo(box, Property::AnchoredX, 30, 1).Ease(Easing::Linear))
                       .CallAt(0.25, tell("q"))
                       .Call(tell("z"))
                       .Loops(2);
  world.Step(0.5);
  EXPECT_EQ(told, "aq");
  EXPECT_EQ(box.rect.AnchoredPosition(), (Vec2{5, 10}));
  world.Step(0.75);
  EXPECT_FLOAT_EQ(X(), 10);
  world.Step(0.75);
  EXPECT_FLOAT_EQ(X(), 20);
  world.Step(1);  // half a second into the second round
  EXPECT_EQ(told, "aqzaq");
  EXPECT_EQ(box.rect.AnchoredPosition(), (Vec2{5, 10}));
  // The one long step must still make the remaining call, z, exactly once.
  world.Step(10);  // all at once
  EXPECT_EQ(told, "aqzaqz");
  EXPECT_FLOAT_EQ(X(), 30);
  EXPECT_FALSE(sequence.Alive());

  box.rect.SetAnchoredPosition({0, 0});
  Sequence(box)
      .Append(TweenTo(box, Property::AnchoredX, 10, 1).Ease(Easing::Linear))
      .Append(TweenTo(box, Property::AnchoredX, 20, 1).Ease(Easing::Linear))
      .Loops(2, Loop::ThereAndBack);
  // One way takes 2 seconds, so this is 0.5 into the way back, where the second tween is undone
  // first: 20 - 5 = 15.
  world.Step(2.5);
  EXPECT_FLOAT_EQ(X(), 15);
  world.Step(1);
  EXPECT_FLOAT_EQ(X(), 5);
  world.Step(1);
  EXPECT_FLOAT_EQ(X(), 0);

  Sequence(box)
      .Append(TweenTo(box, Property::AnchoredX, 10, 1))
      .Append(TweenTo(box, Property::AnchoredX, 20, 1).Ease(Easing::Linear).Loops(Tween::Endless));
  // The first tween takes 1 second. The remaining 6.25 are six full rounds and a quarter of one
  // from 10 to 20, so 12.5.
  world.Step(7.25);
  EXPECT_FLOAT_EQ(X(), 12.5);
}

}  // namespace
