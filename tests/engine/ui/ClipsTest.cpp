#include "engine/ui/Clips.h"

#include <gtest/gtest.h>

#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/AssetFolder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/TweenPlayer.h"

namespace {

struct Chest : Component {
  int shown = 0;
  void ShowContents() { ++shown; }
  void Bind(Binder& bind) override { bind.Action("ShowContents", &Chest::ShowContents); }
};

struct ClipsTest : testing::Test {
  ClipsTest() { ComponentTypes::Add<Chest>(); }
  World world;

  Object& Make(const std::string& inside) {
    AssetFolder assets(
        {{"templates/Made.xml", "<Chest opacity=\"1\" size=\"10 10\">" + inside + "</Chest>"}});
    return Templates::Create("Made", world.Root());
  }
};

const char* const chest = R"(
  <Object id="lid" size="10 10"/>
  <Clips>
    <Trigger name="open"/> <Parameter name="score"/>
    <Clip name="idle" length="1" loop="true">
      <Track property="scale" keys="0: 1; 0.5: 2; 1: 1"/>
      <Go to="opening" when="open, score > 3"/>
    </Clip>
    <Clip name="opening">
      <Track part="lid" property="rotation" keys="0: 0; 0.4: 100 linear"/>
      <Call at="0.2" action="ShowContents"/>
      <Go to="empty"/>
    </Clip>
    <Clip name="empty" length="1"><Track property="opacity" keys="0: 0.5"/></Clip>
  </Clips>)";

TEST_F(ClipsTest, PosesCallsAndGoesOn) {
  Object& made = Make(chest);
  auto& clips = *made.Get<Clips>();
  world.Step(0.25);
  EXPECT_FLOAT_EQ(made.rect.LocalScale().x, 1.5f);
  clips.SetTrigger("open");
  world.Step(2);
  EXPECT_TRUE(clips.Playing() == "idle");  // the score is still too low
  EXPECT_FLOAT_EQ(clips.NormalizedTime(), 2.25f);
  clips.SetInt("score", 4);
  world.Step(0);
  EXPECT_TRUE(clips.IsPlaying("opening"));
  EXPECT_FALSE(clips.GetBool("open"));
  world.Step(0.3);
  EXPECT_EQ(made.Get<Chest>()->shown, 1);
  EXPECT_NEAR(made.Child("lid")->rect.Angle(), 75, 0.01);
  world.Step(0.3);
  EXPECT_EQ(clips.Playing(), "empty");
  EXPECT_FLOAT_EQ(made.Get<CanvasGroup>()->opacity, 0.5f);

  std::string ended;
  clips.ended.Add([&](const std::string& name) { ended += name; });
  clips.Play("empty", 0.5f);
  clips.speed = 0;
  world.Step(5);
  EXPECT_FLOAT_EQ(clips.NormalizedTime(), 0.5f);
  clips.speed = 2;
  world.Run(1);
  EXPECT_EQ(ended, "empty");

  made.SetActive(false);  // starts anew at each showing
  made.SetActive(true);
  EXPECT_EQ(clips.Playing(), "idle");
  Object& copy = made.Clone();
  copy.Get<Clips>()->Play("opening");
  world.Step(0.3);
  EXPECT_EQ(copy.Get<Chest>()->shown, 2);  // one of them copied
  EXPECT_EQ(made.Get<Chest>()->shown, 1);
}

TEST_F(ClipsTest, SaysWhatIsWrongAndWhere) {
  const std::pair<const char*, const char*> cases[]{
      {"<Clips/>", "need a Clip"},
      {"<Clips>\n<Clip name='a'>\n<Track property='colour' keys='0: 1'/></Clip></Clips>",
       "Made.xml:3: nothing named 'colour'"},
      {"<Clips><Clip name='a'><Track property='x' keys='1: 1; 0: 1'/></Clip></Clips>",
       "order of their times"},
      {"<Clips><Clip name='a'><Go to='b'/></Clip></Clips>", "no clip 'b'"},
      {"<Clips><Clip name='a'><Go to='a' when='mood'/></Clip></Clips>", "no parameter 'mood'"},
      {"<Clips><Clip name='a'><Call at='0' action='Vanish'/></Clip></Clips>", "Vanish"},
      {"<TweenPlayer property='scale' too='2'/>", "no attribute 'too'"},
      {"<TweenPlayer property='x' to='1 2'/>", "1 numbers at most"},
  };
  for (const auto& [layout, message] : cases) {
    try {
      Make(layout);
      ADD_FAILURE() << "accepted: " << layout;
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
    }
  }
}

TEST_F(ClipsTest, PreparedTweensPlayFromTheirLayout) {
  Object& made = Make(R"(
    <TweenPlayer property="scale" from="1" to="3" duration="1" easing="linear" autoplay="true"/>
    <TweenPlayer property="position" to="10 20" duration="1" easing="linear"/>
    <TweenPlayer property="rotation" from="-6" to="6" duration="1" easing="linear" autoplay="true"/>)");
  world.Step(0.5);
  EXPECT_NEAR(std::remainder(made.rect.Angle(), 360), 0, 0.01) << "it sways, and doesn't go round";
  EXPECT_EQ(made.rect.LocalScale(), (Vec3{2, 2, 2}));
  EXPECT_EQ(made.rect.AnchoredPosition(), (Vec2{}));
  auto& move = *made.GetAllInChildren<TweenPlayer>()[1];
  move.to = move.to * 2;
  move.Play();
  world.Step(0.5);
  EXPECT_EQ(made.rect.AnchoredPosition(), (Vec2{10, 20}));
  world.Step(0.5);
  move.PlayBackwards();
  world.Step(0.75);
  EXPECT_EQ(made.rect.AnchoredPosition(), (Vec2{5, 10}));

  for (const bool autoKill : {false, true}) {
    move.autoKill = autoKill;
    move.Restart();
    world.Step(1);
    made.rect.SetAnchoredPosition({});
    move.Play();
    world.Step(0.5);
    EXPECT_EQ(made.rect.AnchoredPosition(), autoKill ? (Vec2{10, 20}) : (Vec2{20, 40}));
  }
}

}  // namespace
