#include <gtest/gtest.h>

#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Focus.h"
#include "engine/ui/HoldButton.h"
#include "engine/ui/RangeSlider.h"
#include "engine/ui/Screen.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "engine/ui/TouchBlocker.h"

namespace {

struct Plate : Graphic {
  void Draw(DrawContext&) override {}
};

struct ControlsTest : testing::Test {
  World world;
  Screen& screen = world.Get<Screen>();

  static void SetUpTestSuite() { InstallPlatform(); }

  // 100 high, from the left edge of the screen.
  template <class T>
  T& Make(float y, float width = 400, Object* parent = nullptr) {
    Object& object = (parent ? *parent : world.Root()).AddChild("control");
    object.rect.SetAnchors({0, 0}, {0, 0});
    object.rect.SetPivot({0, 0});
    object.rect.SetAnchoredPosition({0, y});
    object.rect.SetSizeDelta({width, 100});
    object.Add<Plate>();
    return object.Add<T>();
  }
  void Send(InputEvent::Type type, Vec2 place) {
    screen.Handle({.type = type, .position = screen.ToPixels(place)});
  }
  void Down(Vec2 place) {
    world.Step(0.4);  // the player has seen what there is
    Send(InputEvent::Type::PointerDown, place);
  }
  void Move(Vec2 place) { Send(InputEvent::Type::PointerMove, place); }
  void Up(Vec2 place) { Send(InputEvent::Type::PointerUp, place); }
  void Tap(Vec2 place) {
    Down(place);
    Up(place);
  }
  void Drag(Vec2 from, Vec2 to) {
    Down(from);
    Move(to);
    Up(to);
  }
  void Key(const char* key, bool control = false, bool shift = false) {
    screen.Handle({.type = InputEvent::Type::KeyDown, .key = key, .shift = shift, .control = control});
  }
  void Type(const char* text) { screen.Handle({.type = InputEvent::Type::TextTyped, .text = text}); }
};

TEST_F(ControlsTest, AButtonClicksUnlessItIsDisabledAndMayDestroyItself) {
  auto& button = Make<Button>(0);
  int clicks = 0, refusals = 0;
  button.refused.Add([&] { ++refusals; });
  button.clicked.Add([&] {
    ++clicks;
    button.object().SetActive(false);
    button.object().Destroy();
  });
  button.SetInteractable(false);
  EXPECT_LT(button.object().Get<CanvasGroup>()->opacity, 1);
  Tap({50, 50});
  EXPECT_EQ(clicks, 0);
  EXPECT_EQ(refusals, 1);
  button.SetInteractable(true);
  EXPECT_EQ(button.object().Get<CanvasGroup>()->opacity, 1);
  Tap({50, 50});
  EXPECT_EQ(clicks, 1);
  world.Step(0.1);
  Tap({50, 50});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, TheSpringOfAButtonLeavesTheScaleThatOthersGaveIt) {
  auto& button = Make<Button>(0);
  RectTransform& rect = button.object().rect;
  rect.SetScale(2);
  Down({50, 50});
  world.Run(0.1);
  EXPECT_LT(rect.LocalScale().x, 2);
  rect.SetScale(3);  // a tween goes on meanwhile
  Up({50, 50});
  world.Run(1);
  EXPECT_EQ(rect.LocalScale(), (Vec3{3, 3, 3}));
  Down({50, 50});
  world.Run(0.1);
  button.object().SetActive(false);
  EXPECT_EQ(rect.LocalScale(), (Vec3{3, 3, 3}));
}

TEST_F(ControlsTest, AButtonPressedAtItsEdgeClicksAlthoughItShrinks) {
  auto& button = Make<Button>(0);
  button.object().rect.SetPivot({0.5f, 0.5f});
  button.object().rect.SetAnchoredPosition({500, 500});
  int clicks = 0;
  button.clicked.Add([&] { ++clicks; });
  Down({302, 500});
  world.Run(0.2);
  Up({302, 500});
  EXPECT_EQ(clicks, 1);
  Drag({302, 500}, {250, 500});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, AHeldButtonRepeatsAndIsNoClick) {
  auto& button = Make<HoldButton>(0);
  std::string told;
  button.pressStarted.Add([&] { told += 'p'; });
  button.held.Add([&] { told += 'h'; });
  button.released.Add([&] { told += 'r'; });
  button.clicked.Add([&] { told += 'c'; });
  Tap({50, 50});
  EXPECT_EQ(std::exchange(told, ""), "prc");

  button.repeatTime = 0.2f;
  Down({50, 50});
  world.Run(0.25);
  EXPECT_NEAR(button.Progress(), 0.5f, 0.05f);
  world.Run(0.5);
  Up({50, 50});
  world.Run(1);
  EXPECT_EQ(std::exchange(told, ""), "phhr");

  Down({50, 50});
  button.SetInteractable(false);
  world.Run(1);
  Up({50, 50});
  EXPECT_EQ(told, "p");
}

TEST_F(ControlsTest, OfAGroupOneToggleIsOn) {
  auto& group = world.Root().AddChild("group").Add<ToggleGroup>();
  group.object().rect.Stretch();
  std::string told;
  Toggle* toggles[2];
  for (int i = 0; i < 2; ++i) {
    toggles[i] = &Make<Toggle>(static_cast<float>(i) * 100, 400, &group.object());
    toggles[i]->changed.Add([&told, i](bool on) { told += fmt::format("{}{} ", i, on ? "on" : "off"); });
  }
  toggles[0]->SetOnQuietly(true);
  EXPECT_EQ(told, "");
  Tap({50, 150});
  EXPECT_EQ(std::exchange(told, ""), "0off 1on ");
  EXPECT_EQ(group.Current(), toggles[1]);
  Tap({50, 150});
  EXPECT_EQ(told, "");
  group.allowsNone = true;
  Tap({50, 150});
  EXPECT_EQ(told, "1off ");
  EXPECT_EQ(group.Current(), nullptr);
}

TEST_F(ControlsTest, HandlesOfARangeMeetButDontPass) {
  auto& slider = Make<RangeSlider>(0, 1000);
  Binder bind(slider,
              [](const char* name) { return std::string_view(name) == "wholeNumbers" ? "true" : nullptr; });
  slider.Bind(bind);
  slider.SetRange(0, 10);
  slider.SetValues(2, 8);
  std::vector<std::pair<float, float>> told;
  slider.changed.Add([&](float low, float high) { told.emplace_back(low, high); });
  using Told = decltype(told);
  Drag({210, 50}, {420, 60});
  EXPECT_EQ(std::exchange(told, {}), (Told{{4, 8}}));
  Drag({790, 50}, {100, 50});
  EXPECT_EQ(std::exchange(told, {}), (Told{{4, 4}}));
  Drag({400, 50}, {300, 50});  // of two in one place, the one that can go there
  EXPECT_EQ(std::exchange(told, {}), (Told{{3, 4}}));
  Drag({300, 50}, {310, 90});  // up: meant for the list around it
  EXPECT_TRUE(told.empty());
  Tap({900, 50});
  EXPECT_EQ(std::exchange(told, {}), (Told{{3, 9}}));
  slider.SetMaximum(5);
  EXPECT_EQ(told, (Told{{3, 5}}));
}

TEST_F(ControlsTest, ATextFieldTakesWhatIsTypedWhileItHasTheFocus) {
  auto& field = Make<TextField>(0);
  std::vector<std::string> told;
  field.changed.Add([&](const std::string& text) { told.push_back(text); });
  field.submitted.Add([&](const std::string& text) { told.push_back("submit " + text); });
  field.focusChanged.Add([&](bool focused) { told.push_back(focused ? "focus" : "blur"); });
  const auto taken = [&] { return std::exchange(told, {}); };
  using Told = std::vector<std::string>;

  Type("lost");
  field.SetText("from code");
  EXPECT_EQ(taken(), (Told{"from code"}));
  field.Clear();
  Tap({50, 50});
  Type("né");
  Key("Backspace");
  Key("Return");
  EXPECT_EQ(taken(), (Told{"", "focus", "né", "n", "submit n", "blur"}));

  Tap({5, 50});
  Type("o");  // after the word
  Tap({5, 50});
  Type("k");
  Tap({50, 500});
  EXPECT_FALSE(field.Focused());
  Type("lost");
  EXPECT_EQ(field.GetText(), "kno");
  field.TakeFocus();
  field.object().SetActive(false);
  EXPECT_EQ(world.Get<Focus>().Current(), nullptr);
}

TEST_F(ControlsTest, TheScreenMakesRoomForTheKeyboard) {
  Object& popup = world.Root().AddChild("popup");
  popup.rect.SetSizeDelta({800, 900});
  auto& field = Make<TextField>(0, 400, &popup);
  world.Get<Focus>().device.showKeyboard = [](const Rect&, TextContent) { return 800.0f; };
  const float before = screen.ToPixels(popup.rect.WorldRect().Position()).y;
  field.TakeFocus();
  world.Run(1);
  const float lowest = screen.ToPixels(popup.rect.WorldRect().Position()).y;
  EXPECT_LT(lowest, 1920 - 800);
  EXPECT_TRUE(screen.ObjectAt(field.object().rect.WorldRect().Center())->IsInside(field.object()));
  Down({900, 1900});  // ends the focus, but nothing moves away under the finger
  world.Run(1);
  EXPECT_EQ(screen.ToPixels(popup.rect.WorldRect().Position()).y, lowest);
  Up({900, 1900});
  world.Run(1);
  EXPECT_EQ(screen.ToPixels(popup.rect.WorldRect().Position()).y, before);
}

TEST_F(ControlsTest, ATextFieldEditsAndFilters) {
  auto& field = Make<TextField>(0);
  std::string clipboard = "a b\n4.5.6";
  auto& device = world.Get<Focus>().device;
  device.clipboard = [&] { return clipboard; };
  device.setClipboard = [&](const std::string& text) { clipboard = text; };
  field.TakeFocus();

  Key("V", true);
  EXPECT_EQ(field.GetText(), "a b4.5.6");
  Key("Home");
  Key("Delete");
  Key("End", false, true);
  Key("X", true);
  EXPECT_EQ(field.GetText(), "");
  EXPECT_EQ(clipboard, " b4.5.6");

  field.SetContent(TextContent::Number);
  field.SetCharacterLimit(4);
  Type("-1-2x.3.45");
  EXPECT_EQ(field.GetText(), "-12.");

  field.SetContent(TextContent::Password);
  clipboard = "safe";
  Key("A", true);
  Key("C", true);
  EXPECT_EQ(clipboard, "safe");
  EXPECT_EQ(field.object().Child("text")->Get<Text>()->GetText(), "••••");
}

TEST_F(ControlsTest, ABlockerKeepsTouchesFromWhatItLiesOnAndIn) {
  auto& button = Make<Button>(0);
  int clicks = 0;
  button.clicked.Add([&] { ++clicks; });
  Object& cover = button.object().AddChild("cover");
  cover.rect.Stretch();
  cover.Add<TouchBlocker>();
  Tap({50, 50});
  EXPECT_EQ(clicks, 0);
  cover.SetActive(false);
  Tap({50, 50});
  EXPECT_EQ(clicks, 1);
}

}  // namespace
