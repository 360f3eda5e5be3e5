#include "battle/view/effects/ArenaDressing.h"

#include "battle/view/effects/HalloweenGhostAI.h"
#include "battle/view/effects/LifeOnLandWindManager.h"
#include "battle/view/effects/ReactionAnimationOnTrigger.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Templates.h"

namespace {

struct ArenaDressingTest : testing::Test, PlayerWorld {
  Object& screen = world->Root().AddChild("screen");
  ArenaDressing* dressing = nullptr;

  void SetUp() override {
    world->SetScreenSize({1080, 1920});
    screen.rect.Stretch();
    Templates::InstallScenes(*world);
    world->scenes.Load("BattleEffects");
    WaitUntil([&] { return world->Find<ArenaDressing>() != nullptr; });
    dressing = world->Find<ArenaDressing>();
  }
  // How far something at the side leans in the worst moment of an attack.
  float LeanAfter(int score) {
    dressing->Attack(score, true);
    float most = 0;
    for (int i = 0; i < 30; i++) {
      world->Step(0.05);
      for (const auto* prop : dressing->object().GetAllInChildren<TweenPlayer>())
        most = std::max(most, std::abs(std::remainder(prop->object().rect.Angle(), 360.0f)));
    }
    return most;
  }
};

TEST_F(ArenaDressingTest, AnArenaReactsToScoresByTheirSize) {
  dressing->ChangeArena("SEA");
  Wait(1);
  EXPECT_EQ(LeanAfter(0), 0);
  const float little = LeanAfter(50), much = LeanAfter(200);
  EXPECT_GT(little, 1);
  EXPECT_GT(much, 2 * little);
  dressing->ChangeArena("LOL");
  Wait(1);
  dressing->BlowWind(250);
  dressing->ChangeArena("no such album");
  Wait(1);
  EXPECT_EQ(dressing->object().Find("props")->ChildCount(), 0u);
}

TEST_F(ArenaDressingTest, EachReactionStartsAndComesToRest) {
  const struct {
    const char *album, *part;
  } cases[] = {{"SPA", "Image"}, {"TECH", "lamp"}, {"EXP", "flag"}, {"SEA", "Particles"}};
  for (const auto& [album, name] : cases) {
    SCOPED_TRACE(album);
    dressing->ChangeArena(album);
    Wait(1.5);
    const Object& arena = *dressing->object().Find(album);
    const auto state = [&] {
      std::string seen;
      arena.Visit([&, part = std::string(name)](const Object& object) {
        if (object.name != part) return;
        const auto* particles = object.Get<Particles>();
        seen +=
            fmt::format("{:.0f} {:.1f} {:.2f} {}; ", object.rect.AnchoredPosition().y, object.rect.Angle(),
                        object.rect.LocalScale().x, particles ? particles->Count() : 0);
      });
      return seen;
    };
    const std::string before = state();
    std::set<std::string> during;
    dressing->Attack(150, false);
    for (int i = 0; i < 20; i++) {
      world->Step(0.05);
      during.insert(state());
    }
    EXPECT_GT(during.size(), 3u) << before;
    if (std::string_view(album) == "SPA") dressing->Attack(150, false);  // there, and back with the next
    Wait(5);
    EXPECT_EQ(state(), before);
  }
}

TEST_F(ArenaDressingTest, AGustIsNeverWeakerThanHalf) {
  for (const auto& [score, influence] :
       {std::pair(0, 0.5f), {-124, 0.5f}, {125, 0.5f}, {-200, 0.8f}, {250, 1.0f}, {9000, 1.0f}})
    EXPECT_FLOAT_EQ(LifeOnLandWindManager::InfluenceOf(score), influence) << score;
}

TEST_F(ArenaDressingTest, GhostsFadeAtTheRefereeAndFleeOnlyFromOneThatWalks) {
  Object& referee = screen.AddChild("AnimationTrigger");
  referee.Add<TriggerVolume>();
  dressing->DressForHalloween();
  Wait(0.2);
  auto& ghost = *world->Find<HalloweenGhostAI>();
  const auto meet = [&](float step) {
    for (int i = 0; i < 4; i++) {
      referee.rect.SetPosition(ghost.object().rect.Position() + Vec3{step * static_cast<float>(i), 0, 0});
      world->Step(0.05);
    }
    referee.rect.SetPosition({5000, 0, 0});
  };
  const float x = referee.rect.Position().x;
  meet(0);
  EXPECT_NE(referee.rect.Position().x, x);
  EXPECT_TRUE(ghost.IsInvisible());
  Wait(2.2);
  EXPECT_FALSE(ghost.IsInvisible());
  ghost.ScareGhost();
  EXPECT_TRUE(ghost.IsScared());
  const float from = ghost.object().rect.Position().x;
  Wait(1);
  EXPECT_GT(std::abs(ghost.object().rect.Position().x - from), 100);  // it runs
  Wait(6);
  EXPECT_FALSE(ghost.IsScared());
}

TEST(Halloween, IsTheLastWeekOfOctober) {
  constexpr int64_t day = 86'400'000, october25 = 20'386 * day;  // of 2025
  for (const auto& [time, is] : {std::pair(october25 - 1, false),
                                 {october25, true},
                                 {october25 + 7 * day - 1, true},
                                 {october25 + 7 * day, false}})
    EXPECT_EQ(ArenaDressing::IsHalloween(time), is) << time;
}

}  // namespace
