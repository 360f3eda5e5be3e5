#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "ui/InterfaceTest.h"
#include "ui/widgets/Carry.h"
#include "ui/widgets/CarryTarget.h"
#include "ui/widgets/ScrollDragListener.h"

namespace {

// A list that scrolls up and down, with one card in it, and a slot above the list.
struct CarryTest : InterfaceTest {
  Object& list = AddPanel(world->Root(), {600, 400}, {0, -300});
  Object& card = AddPanel(list.AddChild("content"), {200, 300}, {0, 0});
  Object& slot = AddPanel(world->Root(), {200, 300}, {0, 400});
  Carry& carry = card.Add<Carry>();
  CarryTarget& target = slot.Add<CarryTarget>();
  int drops = 0, clicks = 0, settled = 0;
  Vec2 finger;

  CarryTest() {
    list.Add<ScrollView>();
    card.Add<Button>().clicked.Add([this] { ++clicks; });
    target.dropped.Add([this](Carry&) { ++drops; });
    carry.settled.Add([this] { ++settled; });
    Wait(0.3);
  }
  static Object& AddPanel(Object& parent, Vec2 size, Vec2 place) {
    Object& object = parent.AddChild("panel");
    object.rect.SetSizeDelta(size);
    object.rect.SetAnchoredPosition(place);
    object.Add<Panel>();
    return object;
  }
  static Vec2 MiddleOf(Object& object) { return object.rect.WorldRect().Center(); }
  void Touch(InputEvent::Type type) { screen.Handle({.type = type, .position = screen.ToPixels(finger)}); }
  void Press(double seconds) {
    finger = MiddleOf(card);
    Touch(InputEvent::Type::PointerDown);
    Wait(seconds);
  }
  void MoveTo(Vec2 place) {
    finger = place;
    Touch(InputEvent::Type::PointerMove);
    Wait(0.5);
  }
  void Release() {
    Touch(InputEvent::Type::PointerUp);
    Wait(0.5);
  }
};

TEST_F(CarryTest, HeldThingsComeUpAndAreDropped) {
  const Vec2 home = MiddleOf(card);
  Press(0.5);
  EXPECT_TRUE(carry.Carried());
  Vec2 heldAt;
  target.heldOver.Add([&](Carry& thing) { heldAt = thing.Finger(); });
  MoveTo(MiddleOf(slot));
  EXPECT_EQ(heldAt, MiddleOf(slot));
  EXPECT_NEAR(MiddleOf(card).y, MiddleOf(slot).y, 1);
  EXPECT_EQ(screen.ObjectAt(MiddleOf(slot)), &slot) << "the finger sees through it";
  EXPECT_LT(card.rect.WorldRect().width, slot.rect.WorldRect().width) << "the slot stays in sight";
  Release();
  EXPECT_EQ(drops, 1);
  EXPECT_EQ(MiddleOf(card), home);
  Press(0.5);
  Release();
  EXPECT_EQ(clicks, 0) << "what was held was not clicked";
  EXPECT_EQ(settled, 2);
}

TEST_F(CarryTest, TheListScrollsWhereItCanAndLetsGoWhereItCant) {
  Press(0);
  MoveTo(finger + Vec2{0, 100});
  EXPECT_FALSE(carry.Carried());
  Release();
  Press(0);
  MoveTo(finger + Vec2{100, 0});
  EXPECT_TRUE(carry.Carried());
  target.takes = [](const Carry&) { return false; };
  MoveTo(MiddleOf(slot));
  Release();
  EXPECT_EQ(drops, 0);
}

TEST_F(CarryTest, AListenerHearsTheSwipesOfTheListInIt) {
  struct Listener : ScrollDragListener {
    std::string told;
    void OnBeginDrag(Pointer&) override { told += "begin "; }
    void OnEndDrag(Pointer&) override { told += dragDirection == DragDirection::Vertical ? "up" : "across"; }
  };
  Object& around = world->Root().AddChild("around");
  list.SetParent(around);
  auto& listener = around.Add<Listener>();
  Press(0);
  MoveTo(finger + Vec2{0, 100});
  Release();
  EXPECT_EQ(listener.told, "begin up");
}

TEST_F(CarryTest, ATargetCanKeepTheThingItself) {
  target.dropped.Add([this](Carry& thing) { thing.object().SetParent(slot); });
  Press(0.5);
  MoveTo(MiddleOf(slot) + Vec2{30, 30});
  Release();
  EXPECT_EQ(MiddleOf(card), MiddleOf(slot));
}

TEST_F(CarryTest, WhatInterruptsItDropsNothing) {
  const Vec2 home = MiddleOf(card);
  const std::function<void()> interruptions[] = {
      [this] { Touch(InputEvent::Type::PointerCancel); },
      [this] { world->paused(true); },
      [this] { carry.PutBack(); },
      [this] {
        card.SetActive(false);
        card.SetActive(true);
      },
  };
  for (const auto& interrupt : interruptions) {
    Press(0.5);
    MoveTo(MiddleOf(slot));
    ASSERT_TRUE(carry.Carried());
    interrupt();
    Wait(0.5);
    EXPECT_EQ(MiddleOf(card), home);
    Release();
  }
  Press(0.5);
  MoveTo(MiddleOf(slot));
  card.Destroy();
  Wait(0.1);
  Release();
  EXPECT_EQ(drops, 0);
}

}  // namespace
