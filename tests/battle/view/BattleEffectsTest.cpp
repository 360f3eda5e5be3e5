#include <gmock/gmock.h>

#include "battle/engine/TestCatalogue.h"
#include "battle/view/UIController.h"
#include "battle/view/effects/BattleEffect.h"
#include "battle/view/effects/CameraShakeEffectTweenSequenceGenerator.h"
#include "battle/view/effects/CardAnimation.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "battle/view/effects/ReticleAnimation.h"
#include "battle/view/effects/VFXArrowTarget.h"
#include "battle/view/effects/VFXEnergyOrb.h"
#include "battle/view/effects/VFXPowerRing.h"
#include "collection/PlayerWorld.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Templates.h"
#include "matches/PracticeBattle.h"

namespace {

// A battle whose cards do what the test says. All five are in the hand each turn.
struct BattleEffectsTest : testing::Test, PlayerWorld {
  GameMaster* match = nullptr;
  CardTable* table = nullptr;
  std::deque<RWCardModel> abilities;
  std::set<std::string> seen;  // effects and signs, at any time

  void SetUp() override {
    PracticeBattle::Prepare();
    GameStaticData::playerData->deck = {"CLOWNFISH", "SEAANEMONE", "TYRANNOSAURUS", "MARS", "PIANO"};
    std::vector<std::string>& plain = GameStaticData::opponentData->deck;
    plain.clear();
    for (const CardModel& card : DatabaseManager::GetAllCards())
      if (card->abilities.empty() && plain.size() < 6) plain.push_back(card->code);
    Templates::InstallScenes(*world);
    world->scenes.Load("GameScene");
    WaitUntil([&] { return world->Find("endTurnButton") != nullptr; });
    auto* battle = world->Find("endTurnButton")->GetInParent<UIController>();
    match = battle->gameMaster.get();
    table = battle->cards;
    NextTurn();
  }

  // What is shown now of all that comes and goes.
  std::set<std::string> Effects() const {
    std::set<std::string> names;
    const auto add = [&](const auto& effects) {
      for (const auto* effect : effects) names.insert(effect->object().name);
    };
    add(world->FindAll<BaseParticleHandler>());
    add(world->FindAll<BattleEffect>());
    add(world->FindAll<VFX_BaseLaserLine>());
    add(world->FindAll<VFXPowerRing>());
    add(world->FindAll<VFXArrowTarget>());
    add(world->FindAll<VFXEnergyOrb>());
    return names;
  }
  void NextTurn() {
    const int turn = match->absoluteTurnNumber;
    WaitUntil([&] {
      seen.merge(Effects());
      for (const char* sign : {"lockMark", "burnMark"})
        if (world->Find(sign)) seen.insert(sign);
      return match->DragEnabled() && (turn == 0 || match->absoluteTurnNumber > turn);
    });
  }
  void Place(const std::string& code, int slot, const std::string& effect) {
    GameCard& card = *match->myPlayerValues.FindCard(code);
    abilities.emplace_back().SetAbilityString(TestCatalogue::AbilityText(ParseJson("[{" + effect + "}]")));
    card.abilities = abilities.back().abilities;
    match->myPlayerValues.energyStartOfTurn = 99;
    ASSERT_TRUE(match->PlaceCard(card, static_cast<CardInPlaySlot>(slot))) << code;
  }
  void PlayEverything() {
    Place("MARS", 0, R"("value": 5, "target": "PLAYER_IN_PLAY")");
    Place("TYRANNOSAURUS", 1, R"("value": -5, "target": "THIS_CARD")");
    Place("PIANO", 2, R"("effect": "ENERGY_DRAIN", "value": 2, "target": "OPPONENT")");
    match->PlayCards();
    NextTurn();
    Place("CLOWNFISH", 0, R"("effect": "LOCK", "duration": "NEXT_TURN", "target": "OPPONENT_HAND")");
    Place("SEAANEMONE", 1, R"("effect": "BURN", "value": 5, "target": "THIS_CARD")");
    match->PlayCards();
    NextTurn();
    EXPECT_EQ(match->myPlayerValues.comboCount, 1);
    for (int turn = 0; turn < 2; turn++) {  // until the lock has ended
      match->PlayCards();
      NextTurn();
    }
    Wait(5);
  }
};

TEST_F(BattleEffectsTest, ABattleLeavesNoEffectBehind) {
  PlayEverything();
  for (const char* effect :
       {"VFX_LockCard", "VFXBurnV2", "Game/VFXCardShatter", "VFXPowerRing", "VFX_TestBoost", "VFXEnergyOrb"})
    EXPECT_TRUE(seen.contains(effect)) << effect;
  EXPECT_FALSE(seen.contains("lockMark"));
  EXPECT_THAT(Effects(), testing::IsEmpty());
}

TEST_F(BattleEffectsTest, DrainedEnergyComesOutOfThePool) {
  Place("PIANO", 0, R"("effect": "ENERGY_DRAIN", "value": 2, "target": "OPPONENT")");
  match->PlayCards();
  const Object& pool = *world->Find<UIController>()->opponentSide->object().Find("battery");
  WaitUntil([&] { return world->Find<VFXPowerRing>() != nullptr; });
  EXPECT_TRUE(pool.GetInChildren<VFXPowerRing>());
}

TEST_F(BattleEffectsTest, WhatHoldsTheOpponentsHiddenCardsIsSeenOnTheirBacks) {
  const char* lock = R"("effect": "LOCK", "duration": "NEXT_TURN", "target": "OPPONENT_HAND")";
  Place("CLOWNFISH", 0, lock);
  match->PlayCards();
  NextTurn();
  Wait(1);
  const GameCards hand = match->opponentPlayerValues.CardsInHand();
  const auto locked = std::ranges::find_if(hand, &GameCard::IsLocked);
  ASSERT_NE(locked, hand.end());
  EXPECT_FALSE((*locked)->isFaceUp);
  const auto chains = [&] { return table->ViewOf(**locked)->object().GetInChildren<VFXLockCard>(); };
  ASSERT_TRUE(chains());
  EXPECT_FALSE(chains()->IsPlaying());
  Place("SEAANEMONE", 1, lock);
  match->PlayCards();
  WaitUntil([&] { return !chains() || chains()->IsPlaying(); });
  EXPECT_TRUE(chains()) << "a second lock closes once more";
}

TEST_F(BattleEffectsTest, ChangesOfTheOpponentsHiddenCardsAreSeenOnTheirBacks) {
  const GameCardManagerView& hidden = *table->ViewOf(*match->opponentPlayerValues.CardsInHand().front());
  const auto ring = [&] { return hidden.object().GetInChildren<VFXPowerRing>(); };
  Place("MARS", 0, R"("value": 0, "target": "OPPONENT_HAND")");
  EXPECT_FALSE(ring()) << "a roll that changes nothing";
  Place("PIANO", 1, R"("value": -5, "target": "OPPONENT_HAND")");
  EXPECT_TRUE(ring());
  Wait(1);
  EXPECT_EQ(hidden.powerEffect->object().GetInChildren<Text>()->GetText(), "-5");
}

// The text comes when the cards act, not already when they are placed.
TEST_F(BattleEffectsTest, OnesOwnHiddenAbilityIsAnnounced) {
  Place("CLOWNFISH", 0, R"("value": 5, "target": "THIS_CARD", "hidden": 1)");
  const auto* status = world->Find("statusLabel")->Get<Text>();
  EXPECT_NE(status->GetText(), "Hidden ability!");
  match->PlayCards();
  WaitUntil([&] { return status->GetText() == "Hidden ability!"; });
}

TEST_F(BattleEffectsTest, WithoutEffectsThereArePlainSigns) {
  player->vfxEnabled = false;
  seen.clear();
  PlayEverything();
  EXPECT_THAT(seen, testing::IsSupersetOf({"lockMark", "burnMark"}));
  EXPECT_FALSE(seen.contains("VFX_LockCard") || seen.contains("VFXBurnV2"));
}

TEST_F(BattleEffectsTest, AShakeFollowsTheScoreAndEndsWhereItBegan) {
  CameraShakeEffectTweenSequenceGenerator shake;
  const struct {
    float score;
    size_t bounces;
  } cases[] = {{199, 0}, {200, 1}, {500, 14}, {800, 28}, {5000, 28}};
  shake.shakeInfluenceCurve = Easing::Linear;
  for (const auto& [score, bounces] : cases) {
    shake.isFromPlayer = score < 1000;
    shake.GenerateShakeSequence(score, 200, 800);
    EXPECT_EQ(shake.allBounces.size(), bounces) << score;
  }
  EXPECT_LT(shake.allBounces.front().direction.y, 0);  // the opponent's

  Object& screen = world->Root().AddChild("shaken");
  screen.rect.SetAnchoredPosition({3, 4});
  shake.TweenObjectWithCurrentShakeSequence(screen);
  Wait(0.8);
  EXPECT_NE(screen.rect.AnchoredPosition(), (Vec2{3, 4}));
  shake.TweenObjectWithCurrentShakeSequence(screen);  // while it still moves
  Wait(5);
  EXPECT_EQ(screen.rect.AnchoredPosition(), (Vec2{3, 4}));
}

TEST_F(BattleEffectsTest, AReticleReachesItsTargetAndTakesItselfApart) {
  Object& target = world->Root().AddChild("target");
  target.rect.SetAnchoredPosition({300, 200});
  auto& controller = world->Root().Add<ReticleCrosshairController>();
  for (const char* album : {"LOL", "SEA", "PAL", "EXP", "SCI", "ARTS", "SPA", "unknown"})
    controller.SpawnAndPlayReticle(album, target, world->Root());
  EXPECT_EQ(target.ChildCount(), 8u);
  Wait(0.8);
  for (const auto& reticle : target.Children()) EXPECT_EQ(reticle->rect.Position(), target.rect.Position());
  Wait(3);
  EXPECT_EQ(target.ChildCount(), 0u);
}

}  // namespace
