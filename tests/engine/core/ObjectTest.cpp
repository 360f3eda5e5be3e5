#include <gtest/gtest.h>

#include "engine/core/Binder.h"
#include "engine/core/Singleton.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"

namespace {

using Journal = std::vector<std::string>;

struct Recorder : Component {
  explicit Recorder(Journal& journal) : journal(journal) {}
  void Note(const char* what) { journal.push_back(object().name + "." + what); }
  void Awake() override { Note("awake"); }
  void OnEnable() override {
    Note("shown");
    if (onShown) onShown();
  }
  void Start() override { Note("start"); }
  void Update() override { Note("frame"); }
  void OnDisable() override {
    Note("hidden");
    if (onHidden) onHidden();
  }
  void OnDestroy() override { Note("destroyed"); }
  Journal& journal;
  std::function<void()> onShown, onHidden;
};

struct ObjectTest : testing::Test {
  Journal journal;  // outlives the world, whose last hooks write to it
  World world;
  Object& Make(const char* name, Object* parent = nullptr) {
    return (parent ? *parent : world.Root()).AddChild(name);
  }
  Journal Taken() { return std::exchange(journal, {}); }
};

TEST_F(ObjectTest, HooksRunInTheirOrder) {
  Object& parent = Make("p");
  auto& recorder = Make("a", &parent).Add<Recorder>(journal);
  EXPECT_EQ(Taken(), (Journal{"a.awake", "a.shown"}));
  world.Step(0.1);
  EXPECT_EQ(Taken(), (Journal{"a.start", "a.frame"}));
  parent.SetActive(false);
  EXPECT_TRUE(recorder.object().ActiveSelf());
  EXPECT_FALSE(recorder.object().ActiveInHierarchy());
  world.Step(0.1);
  EXPECT_EQ(Taken(), (Journal{"a.hidden"}));
  parent.SetActive(true);
  EXPECT_EQ(Taken(), (Journal{"a.shown"}));
  recorder.SetEnabled(false);
  world.Step(0.1);
  EXPECT_EQ(Taken(), (Journal{"a.hidden"}));
  recorder.SetEnabled(true);
  const Ref<Recorder> ref(recorder);
  parent.Destroy();
  EXPECT_TRUE(ref);
  world.Step(0.1);
  EXPECT_FALSE(ref);
  EXPECT_EQ(Taken(), (Journal{"a.shown", "a.hidden", "a.destroyed"}));
}

TEST_F(ObjectTest, AHookMayHideOrDestroyItsOwnTree) {
  Object& parent = Make("p");
  Object& first = Make("a", &parent);
  Make("b", &parent).Add<Recorder>(journal);
  auto& recorder = first.Add<Recorder>(journal);
  recorder.onShown = [&] { parent.SetActive(false); };
  recorder.onHidden = [&] { parent.Destroy(); };
  parent.SetActive(false);
  Taken();
  parent.SetActive(true);
  EXPECT_FALSE(parent.ActiveInHierarchy());
  EXPECT_EQ(Taken(), (Journal{"a.shown", "a.hidden"}));  // b was never seen
  world.Step(0.1);
  EXPECT_EQ(world.Root().ChildCount(), 0u);
}

TEST_F(ObjectTest, ReparentingKeepsThePlaceWhenAsked) {
  Object& turned = Make("turned");
  turned.rect.SetAnchoredPosition({100, 40});
  turned.rect.SetAngle(30);
  turned.rect.SetScale(2);
  Object& child = Make("child");
  child.rect.SetAnchors({0, 0}, {1, 0.5f});
  child.rect.SetAngle(10);
  const Rect before = child.rect.WorldRect();
  child.SetParent(turned);
  const Rect after = child.rect.WorldRect();
  EXPECT_NEAR(before.x, after.x, 0.01f);
  EXPECT_NEAR(before.y, after.y, 0.01f);
  EXPECT_NEAR(before.width, after.width, 0.01f);
  turned.SetParent(child);  // inside itself: refused
  EXPECT_EQ(turned.Parent(), &world.Root());
}

struct Counter : Component {
  Ref<Object> face;
  int presses = 0;
  void Bind(Binder& bind) override {
    bind("face", face);
    bind.Action("Press", &Counter::Press);
  }
  void Press() { ++presses; }
};

TEST_F(ObjectTest, ACloneHasItsOwnPartsAndActions) {
  Object& original = Make("counter");
  Object& face = Make("face", &original);
  face.actions.push_back({"click", "Press", {}});
  Binder bind(original.Add<Counter>());
  original.Get<Counter>()->Bind(bind);

  Object& copy = original.Clone();
  EXPECT_EQ(copy.Get<Counter>()->face, copy.Child("face"));
  EXPECT_TRUE(copy.Child("face")->Fire("click"));
  EXPECT_EQ(copy.Get<Counter>()->presses, 1);
  EXPECT_EQ(original.Get<Counter>()->presses, 0);

  face.name = "nose";
  Binder again(*original.Get<Counter>());
  EXPECT_THROW(original.Get<Counter>()->Bind(again), std::runtime_error);
}

struct Manager : Singleton<Manager> {};

TEST_F(ObjectTest, ScenesReplaceStackAndKeepTheManagers) {
  Journal events;
  world.scenes.exists = [](const std::string& name) { return name != "Nowhere"; };
  world.scenes.build = [](const std::string& name, Object& root) { root.AddChild("in " + name); };
  world.scenes.activeChanged.Add(
      [&](std::string from, std::string to) { events.push_back(from + ">" + to); });
  Manager* manager = Manager::Instance();
  EXPECT_EQ(manager->object().name, "Manager (Singleton)");

  world.scenes.Load("Home");
  world.Step(0.1);
  world.scenes.Load("Shop", SceneMode::Add);
  world.Step(0.1);
  EXPECT_EQ(world.scenes.Count(), 2u);
  world.scenes.Unload("Shop");
  world.Step(0.1);
  EXPECT_EQ(world.scenes.Active(), "Home");
  const auto load = world.scenes.LoadOverFrames("Battle");
  load->allowed = false;
  world.Run(1);
  EXPECT_FLOAT_EQ(load->progress, 0.9f);
  load->allowed = true;
  world.Step(0.1);
  EXPECT_FALSE(world.Find("in Home"));
  EXPECT_TRUE(world.Find("in Battle"));
  EXPECT_EQ(events, (Journal{">Home", "Home>Shop", "Shop>Home", "Home>Battle"}));
  EXPECT_EQ(Manager::Instance(), manager);
  manager->object().Destroy();
  world.Step(0.1);
  EXPECT_EQ(Manager::Instance(), nullptr);
}

TEST_F(ObjectTest, AReplacedSceneHearsNoMoreAnswers) {
  world.scenes.exists = [](const std::string&) { return true; };
  world.scenes.build = [](const std::string& name, Object& root) { root.AddChild("in " + name); };
  world.scenes.Load("Home");
  world.Step(0.1);
  const Ref<Object> home = world.Find("in Home");
  world.scenes.Load("Shop");
  world.frameSystems.Add([&] { EXPECT_FALSE(home) << "they come now"; });
  world.Step(0.1);
}

TEST_F(ObjectTest, WhatFailsStopsNothingElse) {
  const auto fail = [] { throw std::runtime_error("no luck"); };
  auto& broken = Make("broken").Add<Recorder>(journal);
  broken.onHidden = fail;
  int heard = 0;
  world.frameSystems.Add(fail);
  world.frameSystems.Add([&] { ++heard; });
  broken.After(0.05, fail);
  broken.After(0.05, [&] { ++heard; });
  world.routines.Start([](auto failing) -> Routine {
    co_await Until([=] {
      failing();
      return true;
    });
  }(fail));
  const int errors = LoggedErrors();
  world.Step(0.1);
  broken.object().SetActive(false);
  EXPECT_EQ(heard, 2);
  EXPECT_TRUE(world.routines.Idle());
  EXPECT_EQ(LoggedErrors(), errors + 4);
}

}  // namespace
