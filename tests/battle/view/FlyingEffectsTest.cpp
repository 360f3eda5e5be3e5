#include "battle/view/effects/CardTint.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "battle/view/effects/VFXArrowTarget.h"
#include "battle/view/effects/VFXEnergyOrb.h"
#include "battle/view/effects/VFXPowerRing.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Templates.h"
#include "tests/battle/engine/TestBattle.h"

namespace {

struct FlyingEffectsTest : testing::Test, PlayerWorld {
  TestBattle battle;
  Object &origin = world->Root().AddChild("origin"), &target = world->Root().AddChild("target");

  FlyingEffectsTest() {
    battle.Begin();
    target.rect.SetAnchoredPosition({300, 400});
  }
  // Those that aren't on their way out.
  size_t Shown(const Object& layer) {
    world->Step(0.05);
    return std::ranges::count_if(layer.Children(), [](const auto& effect) {
      const auto* group = effect->template Get<CanvasGroup>();
      return !group || group->opacity > 0.9f;
    });
  }
};

TEST_F(FlyingEffectsTest, OneRingForEachCauseAndNoneIsLeft) {
  const GameCard &a = battle.Mine("A"), &b = battle.Mine("B");
  const auto play = [&](const char* look, const GameAgent& cause) {
    VFXPowerRing::Play(look, target, &cause, 1);
    Wait(0.4);
    return Shown(target);
  };
  const char* gain = VFXPowerRing::LookFor(true, true, false);
  const char* loss = VFXPowerRing::LookFor(true, false, false);
  EXPECT_EQ(play(gain, a), 1);
  EXPECT_EQ(play(gain, a), 1);
  EXPECT_EQ(play(loss, b), 1);  // the first one made room
  EXPECT_EQ(play(loss, b), 1);
  EXPECT_EQ(play(VFXPowerRing::LookFor(false, true, false), b), 1);
  Wait(3);
  EXPECT_EQ(target.ChildCount(), 0);
}

TEST_F(FlyingEffectsTest, WhatFliesArrivesOnceAndIsGone) {
  int arrived = 0;
  const auto count = [&] { arrived++; };
  for (const bool effects : {true, false}) {
    player->vfxEnabled = effects;
    VFXArrowTarget::Fly("VFX_FireballTarget", origin, target, count);
    VFXEnergyOrb::Fly(origin, target, false, count);
    VFXEnergyOrb::Fly(origin, target, true, count);
    CardTint::Play("VFX_TestBoost", origin, "SEA", 60);
    Wait(0.5);
    EXPECT_EQ(arrived, effects ? 0 : 6);
    Wait(2);
    EXPECT_EQ(arrived, effects ? 3 : 6);
    EXPECT_EQ(origin.ChildCount(), 0);
  }
  player->vfxEnabled = true;
  VFXArrowTarget::Fly("VFX_ArrowTarget", origin, target, count);
  Wait(0.2);
  target.Destroy();  // its place is known
  Wait(0.5);
  EXPECT_EQ(arrived, 7);
  VFXArrowTarget::Fly("VFX_ArrowTarget", origin, world->Root(), count);
  origin.Destroy();
  Wait(1);
  EXPECT_EQ(arrived, 7);
}

TEST_F(FlyingEffectsTest, BeamsStayUntilASecondAfterTheLastRequest) {
  auto& beams = world->Root().Add<GameAgentOriginView>();
  const GameCard &a = battle.Mine("A"), &b = battle.Mine("B");
  const auto count = [&] { return world->Root().GetAllInChildren<VFX_BaseLaserLine>().size(); };
  beams.PlaySimpleTargetingBeamAppearOnly(&a, origin, target, true, false);
  beams.PlaySimpleTargetingBeamAppearOnly(&a, origin, target, true, true);
  beams.PlaySimpleTargetingBeamAppearOnly(&b, origin, target, false, false);
  beams.ClearWithDelay(a, true);
  Wait(0.5);
  beams.ClearWithDelay(a, true);
  Wait(0.8);
  EXPECT_EQ(count(), 3);
  Wait(0.6);
  EXPECT_EQ(count(), 2);
  EXPECT_TRUE(beams.TryClearAllSimpleTargetingBeams());
  EXPECT_FALSE(beams.TryClearAllSimpleTargetingBeams());
  Wait(0.3);
  EXPECT_EQ(count(), 0);

  beams.PlaySimpleTargetingBeamAppearOnly(&a, origin, target, true, false);
  Wait(0.05);
  target.Destroy();  // a beam to nowhere goes
  Wait(0.6);
  EXPECT_EQ(count(), 0);
}

}  // namespace
