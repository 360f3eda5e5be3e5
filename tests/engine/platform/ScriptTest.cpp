#include "engine/platform/Script.h"

#include <gtest/gtest.h>

#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"

namespace {

struct Follower : Component, DragHandler {
  static inline Vec2 last;
  void OnDrag(Pointer& pointer) override { last = pointer.position; }
};

struct ScriptTest : testing::Test {
  World world;
  Screen& screen = world.Get<Screen>();
  int clicks = 0, drawn = 0;
  FrameBuffer frame;
  std::string saved;

  static void SetUpTestSuite() { InstallPlatform(); }

  Object& AddPanel(const char* name, Vec2 size) {
    Object& object = world.Root().AddChild(name);
    object.rect.SetSizeDelta(size);
    object.Add<Panel>();
    return object;
  }
  std::string ErrorOf(const std::string& text) {
    Script script(world,
                  {.input = [this](const InputEvent& event) { screen.Handle(event); },
                   .toPixels = [this](Vec2 place) { return screen.ToPixels(place); },
                   .draw = [this](bool) -> const FrameBuffer& { return ++drawn, frame; },
                   .save = [this](const std::string& name, const std::string&) { saved += name; }},
                  "test.play", text);
    script.Start();
    while (!script.Done()) world.Step(1.0 / 60);
    return script.Error();
  }
};

TEST_F(ScriptTest, TouchesWhatAPlayerCouldTouch) {
  AddPanel("buy", {300, 100}).Add<Button>().clicked.Add([this] { ++clicks; });
  EXPECT_EQ(ErrorOf("tap buy  # a remark\nwait 60\ntap 540 960\nexpect buy"), "");
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(ErrorOf("\ntap sell"), "test.play:2: nothing named 'sell' is shown");
  Object& popup = AddPanel("popup", {900, 900});
  EXPECT_EQ(ErrorOf("tap buy"), "test.play:1: 'buy' lies behind 'popup'");
  popup.Destroy();
  EXPECT_EQ(ErrorOf("waitgone popup\ntap buy\nwaitfor popup 2"), "test.play:3: 'popup' did not come");
  EXPECT_EQ(clicks, 3);
  EXPECT_THROW(ErrorOf("dance"), std::runtime_error);
}

TEST_F(ScriptTest, KeepsAFingerDown) {
  AddPanel("thing", {300, 100}).Add<Follower>();
  Object& slot = AddPanel("slot", {100, 100});
  slot.rect.SetPosition({0, 600});
  EXPECT_EQ(ErrorOf("press thing\nmove thing 0 40\nmove slot\nwait 1"), "");
  EXPECT_EQ(screen.ObjectAt(slot.rect.WorldRect().Center())->name, "slot");
  EXPECT_EQ(Follower::last, slot.rect.WorldRect().Center());
  EXPECT_EQ(ErrorOf("release"), "test.play:1: no finger is down");
}

TEST_F(ScriptTest, FilmsWhatTheNextLinesDo) {
  frame.Resize(54, 96);
  AddPanel("buy", {300, 100}).Add<Button>().clicked.Add([this] { ++clicks; });
  EXPECT_EQ(ErrorOf("film purchase 0.5\ntap buy"), "");
  EXPECT_EQ(saved, "purchase");
  EXPECT_EQ(drawn, 15);
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScriptTest, AuditsWhatIsShown) {
  auto& label = AddPanel("label", {300, 100}).Add<Text>();
  label.SetText("Short");
  AddPanel("more", {60, 60}).Add<Button>();
  EXPECT_EQ(ErrorOf("audit"), "");
  label.SetText("Donaudampfschifffahrtsgesellschaft");
  AddPanel("less", {60, 60}).Add<Button>().object().rect.SetPosition({580, 960});
  EXPECT_EQ(ErrorOf("audit"),
            "test.play:1: the screen has faults:\n"
            "  'Donaudampfschifffahrtsgesellschaft' doesn't fit label\n"
            "  more is hard to touch at its right\n"
            "  less is hard to touch at its left");
}

}  // namespace
