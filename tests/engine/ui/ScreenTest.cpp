#include "engine/ui/Screen.h"

#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/ScreenAudit.h"
#include "engine/ui/ScrollView.h"

namespace {

using Journal = std::vector<std::string>;

struct Box : Graphic {
  void Draw(DrawContext& context) override {
    context.list.AddQuad(context.MakePaint(), {.rect = DrawRect()});
  }
};

struct Listener : Component, PressHandler, ClickHandler, HoverHandler, DropHandler {
  explicit Listener(Journal& journal) : journal(journal) {}
  void Note(const char* what) { journal.push_back(object().name + " " + what); }
  void OnPointerDown(Pointer&) override { Note("down"); }
  void OnPointerUp(Pointer&) override { Note("up"); }
  void OnPointerClick(Pointer&) override {
    Note("click");
    if (onClick) onClick();
  }
  void OnPointerEnter(Pointer&) override { Note("enter"); }
  void OnPointerExit(Pointer&) override { Note("exit"); }
  void OnDrop(Pointer& pointer) override { Note(("takes " + pointer.dragged->name).c_str()); }
  Journal& journal;
  std::function<void()> onClick;
};

struct Dragger : Component, DragHandler {
  explicit Dragger(Journal& journal, bool takes = true) : journal(journal), takes(takes) {}
  bool OnBeginDrag(Pointer&) override {
    journal.push_back(object().name + (takes ? " drags" : " refuses"));
    return takes;
  }
  void OnDrag(Pointer& pointer) override { moved += pointer.delta.x; }
  void OnEndDrag(Pointer&) override { journal.push_back(object().name + " ends"); }
  Journal& journal;
  bool takes;
  float moved = 0;
};

struct ScreenTest : testing::Test {
  World world;
  Screen& screen = world.Get<Screen>();
  Journal journal;

  Object& Make(const char* name, Rect rect, Object* parent = nullptr) {
    Object& object = (parent ? *parent : world.Root()).AddChild(name);
    object.rect.SetAnchors({0, 0}, {0, 0});
    object.rect.SetPivot({0, 0});
    object.rect.SetAnchoredPosition(rect.Position());
    object.rect.SetSizeDelta(rect.Size());
    object.Add<Box>();
    return object;
  }
  Journal Taken() { return std::exchange(journal, {}); }
  void Send(InputEvent::Type type, Vec2 units, int pointer = 0) {
    screen.Handle({.type = type, .pointer = pointer, .position = screen.ToPixels(units)});
  }
  void Down(Vec2 place, int pointer = 0, double after = 0.3) {
    if (after > 0) world.Step(after);  // the player has seen what there is
    Send(InputEvent::Type::PointerDown, place, pointer);
  }
  void Move(Vec2 place, int pointer = 0) { Send(InputEvent::Type::PointerMove, place, pointer); }
  void Up(Vec2 place, int pointer = 0) { Send(InputEvent::Type::PointerUp, place, pointer); }
  Journal Tap(Vec2 place, double after) {  // who was clicked
    Down(place, 0, after);
    Up(place);
    Journal clicks;
    for (const std::string& line : Taken())
      if (line.ends_with("click")) clicks.push_back(line);
    return clicks;
  }
  std::string At(Vec2 place) {
    const Object* object = screen.ObjectAt(place);
    return object ? object->name : "";
  }
  std::vector<Rect> Drawn() {
    DisplayList list;
    screen.Record(list);
    std::vector<Rect> places;
    for (auto& command : list.commands)
      places.push_back(command.transform.Bounds(list.quads[command.first].rect));
    return places;
  }
};

TEST_F(ScreenTest, UnitsFollowTheWidthOfAPhoneAndTheHeightOfATablet) {
  screen.SetPixels({540, 1200});
  EXPECT_EQ(world.ScreenSize(), (Vec2{1080, 2400}));
  screen.SetPixels({1536, 2048});
  EXPECT_EQ(world.ScreenSize(), (Vec2{1440, 1920}));
  Make("a", {0, 0, 150, 300});
  const Rect place = Drawn().at(0);
  EXPECT_NEAR(place.width, 160, 0.01f);
  EXPECT_NEAR(place.Bottom(), 2048, 0.01f);
}

TEST_F(ScreenTest, SortingGroupsAndMasksDecideWhatIsSeenAndTouched) {
  Object& scene = Make("scene", {0, 0, 1, 1});
  Object& low = Make("low", {0, 0, 100, 100}, &scene);
  Make("inner", {10, 10, 100, 100}, &low);
  Object& high = Make("high", {0, 0, 60, 60}, &scene);
  Make("away", {-500, 0, 60, 60}, &scene);
  EXPECT_EQ(Drawn().size(), 4u);
  EXPECT_EQ(At({20, 20}), "high");
  EXPECT_EQ(At({105, 105}), "inner");

  low.Add<Canvas>().SetSorting(1);
  EXPECT_EQ(At({20, 20}), "inner");
  Object& next = Make("next scene", {0, 0, 60, 60});
  EXPECT_EQ(At({20, 20}), "next scene");
  next.SetActive(false);
  low.Get<Canvas>()->SetSorting(-1);
  EXPECT_EQ(At({20, 20}), "high");
  low.Add<MaskArea>();
  EXPECT_EQ(At({105, 105}), "");
  EXPECT_EQ(At({80, 80}), "inner");

  high.Add<CanvasGroup>().blocksTouches = false;
  EXPECT_EQ(At({20, 20}), "inner");
  low.Get<Canvas>()->SetEnabled(false);
  EXPECT_EQ(At({20, 20}), "");
  EXPECT_EQ(Drawn().size(), 2u);
}

TEST_F(ScreenTest, SmallControlsAreReachedFromBesideThem) {
  Make("panel", {0, 0, 900, 900});
  Make("chip", {300, 300, 60, 40}).Add<Button>();
  EXPECT_EQ(At({330, 360}), "chip");
  EXPECT_EQ(At({330, 370}), "panel");
  Make("list", {0, 345, 900, 500}).Add<ScrollView>();
  EXPECT_EQ(At({330, 360}), "chip") << "it lies beside the list, not behind it";
  Make("other", {300, 350, 60, 40}).Add<Listener>(journal);
  EXPECT_EQ(At({330, 360}), "other");
  Make("popup", {0, 0, 900, 900});
  EXPECT_EQ(At({330, 290}), "popup");
}

TEST_F(ScreenTest, WhatHasJustComeHearsNoTap) {
  Make("skip", {0, 0, 500, 500}).Add<Listener>(journal);
  const auto tap = [&](double after) { return Tap({50, 50}, after); };
  EXPECT_EQ(tap(1), Journal{"skip click"});
  Object& result = Make("result", {0, 0, 500, 500});
  result.Add<Listener>(journal);
  EXPECT_EQ(tap(0.1), Journal()) << "the second tap of two is for nobody";
  EXPECT_EQ(tap(0.3), Journal{"result click"});
  result.SetActive(false);
  result.SetActive(true);
  EXPECT_EQ(tap(0), Journal{"result click"}) << "a list that was read anew";
  result.GetOrAdd<CanvasGroup>().opacity = 0.1f;
  EXPECT_EQ(tap(1), Journal()) << "it can't be seen yet";

  int bought = 0;
  auto& buy = Make("buy", {0, 0, 500, 500}).Add<Button>();
  buy.costs = true;
  buy.clicked.Add([&] { ++bought; });
  for (int i = 0; i < 10; ++i) tap(0.2);
  EXPECT_EQ(bought, 0) << "the finger goes on tapping as before";
  tap(0.6);
  EXPECT_EQ(bought, 1);
  buy.SetInteractable(false);
  for (int i = 0; i < 3; ++i) tap(0.3);
  buy.SetInteractable(true);
  for (int i = 0; i < 3; ++i) tap(0.3);
  EXPECT_EQ(bought, 1) << "it was tapped while it couldn't be used";
  tap(0.6);
  EXPECT_EQ(bought, 2);
  buy.clicked.Add([&] { buy.SetInteractable(false); });
  buy.object().CountAsNew();
  for (int i = 0; i < 10; ++i) tap(0.3);
  EXPECT_EQ(bought, 3) << "who taps on for seconds means it";
}

TEST_F(ScreenTest, OneMoreTapDoesntMeanWhatTheLastOneHasUncovered) {
  Make("screen", {0, 0, 900, 900}).Add<Listener>(journal);
  auto& buy = Make("buy", {400, 800, 100, 100}).Add<Button>();
  buy.costs = true;
  int bought = 0;
  buy.clicked.Add([&] { ++bought; });
  Object& popup = Make("popup", {0, 0, world.ScreenSize().x, world.ScreenSize().y});
  const auto close = [&] { popup.SetActive(false); };
  popup.Add<Listener>(journal).onClick = close;
  popup.Add<Button>();
  Make("yes", {400, 800, 100, 50}, &popup).Add<Button>().clicked.Add(close);

  EXPECT_EQ(Tap({150, 150}, 1), Journal{"popup click"});
  EXPECT_EQ(Tap({150, 160}, 0.3), Journal());
  EXPECT_EQ(Tap({150, 150}, 0.3), Journal{"screen click"}) << "who taps on and on is heard again";
  popup.SetActive(true);
  Tap({150, 150}, 1);
  EXPECT_EQ(Tap({500, 150}, 0.1), Journal{"screen click"}) << "the finger has gone elsewhere";
  popup.SetActive(true);
  Tap({450, 820}, 1);
  for (int i = 0; i < 5; ++i) Tap({450, 820}, 0.4);
  EXPECT_EQ(bought, 0) << "one more yes would cost something";
  Tap({450, 820}, 0.6);
  EXPECT_EQ(bought, 1);
  popup.SetActive(true);
  Tap({450, 890}, 1);
  for (int i = 0; i < 2; ++i) Tap({450, 890}, 0.2);
  EXPECT_EQ(bought, 1) << "the finger taps on";
  popup.SetActive(true);
  Tap({450, 890}, 1);
  Tap({450, 890}, 0.4);
  EXPECT_EQ(bought, 2) << "a picture closes wherever one taps: the next tap means what is there";
}

TEST_F(ScreenTest, QuickTapsTakeOutOneRowAfterTheOther) {
  for (const float height : {0.0f, 60.0f, 120.0f}) {
    Object& row = Make("row", {0, height, 900, 60});
    row.Add<Listener>(journal).onClick = [&row] { row.SetActive(false); };
  }
  EXPECT_EQ(Tap({450, 30}, 1), Journal{"row click"});
  EXPECT_EQ(Tap({450, 90}, 0.1), Journal{"row click"});
  EXPECT_EQ(Tap({450, 150}, 0.1), Journal{"row click"});
}

TEST_F(ScreenTest, TurnedCardsAreSeenInPerspectiveAndTouchedWhereTheyAreSeen) {
  Object& holder = Make("holder", {300, 300, 400, 400});
  holder.rect.SetPivot({0.5f, 0.5f});
  Make("back", {0, 0, 400, 400}, &holder).rect.SetPivot({0.5f, 0.5f});
  Object& back = *holder.FirstChild();
  back.rect.SetAnchoredPosition({200, 200});
  holder.rect.SetRotation(Rotation::Angles({0, 90, 0}));
  back.rect.SetRotation(Rotation::Angles({0, 270, 0}));
  const auto places = Drawn();
  ASSERT_EQ(places.size(), 1u);  // the holder shows its edge; what it holds is turned back to the front
  EXPECT_NEAR(places[0].width, 400, 0.5f);

  holder.rect.SetRotation(Rotation::Angles({0, 60, 0}));
  back.SetActive(false);
  const Rect turned = Drawn().at(0);
  EXPECT_NEAR(turned.width, 200, 20);
  EXPECT_GT(turned.height, 410);  // the side that is nearer
  EXPECT_EQ(At({300, 300}), "holder");
  EXPECT_EQ(At({420, 300}), "");
}

TEST_F(ScreenTest, AClickIsPressAndReleaseOnTheSameThing) {
  Object& button = Make("button", {0, 0, 100, 100});
  button.Add<Listener>(journal);
  Make("label", {0, 0, 50, 50}, &button);
  Down({10, 10});
  Up({80, 80});
  EXPECT_EQ(Taken(), (Journal{"button enter", "button down", "button up", "button click", "button exit"}));
  Down({10, 10});
  Move({300, 300});
  Up({300, 300});
  EXPECT_EQ(Taken(), (Journal{"button enter", "button down", "button exit", "button up"}));
  Down({10, 10}, 1);
  Down({500, 500}, 2);
  Up({10, 10}, 2);
  EXPECT_EQ(Taken(), (Journal{"button enter", "button down"}));
  screen.Handle({.type = InputEvent::Type::PointerCancel, .pointer = 1});
  EXPECT_EQ(Taken(), (Journal{"button up", "button exit"}));
  button.Add<CanvasGroup>().takesInput = false;
  Down({10, 10});
  Up({10, 10});
  EXPECT_EQ(Taken(), (Journal{"button enter", "button exit"}));
}

TEST_F(ScreenTest, ADragGoesToTheFirstWhoTakesItAndEndsTheClick) {
  Object& outer = Make("outer", {0, 0, 500, 500});
  outer.Add<Dragger>(journal);
  Object& inner = Make("inner", {0, 0, 500, 500}, &outer);
  inner.Add<Dragger>(journal, false);
  Make("button", {0, 0, 100, 100}, &inner).Add<Listener>(journal);
  Make("bin", {600, 0, 100, 100}).Add<Listener>(journal);
  Down({10, 10});
  Move({15, 10});
  Taken();
  Move({50, 10});
  EXPECT_EQ(Taken(), (Journal{"inner refuses", "outer drags", "button up"}));
  Move({650, 10});
  EXPECT_EQ(outer.Get<Dragger>()->moved, 635);
  Up({650, 10});
  EXPECT_EQ(Taken(), (Journal{"button exit", "bin enter", "bin takes outer", "outer ends", "bin exit"}));
}

TEST_F(ScreenTest, ThingsMayVanishUnderTheFinger) {
  Object& button = Make("button", {0, 0, 100, 100});
  auto& listener = button.Add<Listener>(journal);
  listener.onClick = [&] { button.Destroy(); };
  button.Add<Dragger>(journal);
  Down({10, 10});
  Up({10, 10});
  Down({10, 10}, 0, 0);
  EXPECT_EQ(Taken().back(), "button click");
  Up({10, 10});
  Object& other = Make("other", {0, 0, 100, 100});
  other.Add<Dragger>(journal);
  Down({10, 10});
  Move({60, 10});
  other.Destroy();
  Move({90, 10});
  world.Step(0.1);
  Move({95, 10});
  Up({95, 10});
  EXPECT_EQ(Taken(), (Journal{"other drags"}));
}

TEST_F(ScreenTest, TheAuditFindsWhatCoversAButtonAndDoesNothing) {
  Make("button", {100, 100, 600, 600}).Add<Button>();
  Object& sign = Make("sign", {300, 300, 100, 100});
  Make("arrow", {10, 10, 80, 80}, &sign);
  ASSERT_EQ(ScreenAudit::Faults().size(), 1);
  EXPECT_NE(ScreenAudit::Faults()[0].find("sign/arrow"), std::string::npos) << ScreenAudit::Faults()[0];
  Make("ownButton", {0, 0, 100, 100}, &sign).Add<Button>();  // a window of its own
  EXPECT_TRUE(ScreenAudit::Faults().empty());
}

}  // namespace
