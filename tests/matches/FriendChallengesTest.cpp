#include "collection/PlayerWorld.h"
#include "engine/ui/TextField.h"
#include "matches/TauntNotificationController.h"
#include "matches/challenges/CustomRulesDraft.h"
#include "matches/challenges/FriendChallengeManager.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/FriendChallengeRecievedPopup.h"
#include "matches/challenges/RulesCodes.h"
#include "ui/overlay/LoadingView.h"

namespace {

struct FriendChallengesTest : testing::Test, PlayerWorld {
  const std::string node = "friend_challenges/" + player->custId;

  FriendChallengesTest() {
    player->custProfile.onlineV2 = OnlineStatus::Online;
    AppStaticData::Get().appLoaded = true;
  }
  // As another game does it.
  void Write(const std::string& path, const Json& value) {
    host.Change([&] { host.database.Write(DataPath(path), value, host.Now()); });
  }
  Json Stored(const std::string& path) { return host.database.Read(DataPath(path)); }
  void Challenge(const std::string& key, const Json& changes = Json::object()) {
    Json record = {{"id", "../elsewhere"}, {"nickname", "Bob"},
                   {"custId", "7"},        {"opponentCustId", player->custId},
                   {"gameType", 2},        {"customRules", nullptr}};
    record.update(changes);
    Write(node + "/" + key, record);
  }
  static int Asked() {
    return static_cast<int>(World::Current().Root().GetAllInChildren<FriendChallengeRecievedPopup>().size());
  }
  void Listen() {
    player->Get<FriendChallengeManager>().GetChallengeRequests();
    Wait(1);
  }
  template <class Work>
  void Run(Work work) {
    const RoutineHandle running = world->Root().Add<Waiter>().StartRoutine(work());
    WaitUntil([&] { return !running.Running(); });
  }
};

TEST_F(FriendChallengesTest, OnePlayerIsAskedAtATimeAndWhoIsTooLateHears) {
  Challenge("old");
  Listen();
  EXPECT_EQ(Asked(), 0);
  EXPECT_EQ(Stored(node), nullptr) << "what came while the player was away is over";
  AppStaticData::Get().appLoaded = false;
  Challenge("early");
  Wait(3);
  EXPECT_EQ(Asked(), 0) << "it would lead away from the first steps";
  EXPECT_EQ(Stored(node), nullptr);
  AppStaticData::Get().appLoaded = true;

  Challenge("first");
  WaitUntil([] { return Asked() == 1; });
  EXPECT_EQ(player->Get<FriendChallengeManager>().ChallengesCount(), 1);
  EXPECT_FALSE(CanvasOverlay::Instance()->CanShowLeagueNotifications()) << "they lie at the same place";
  Challenge("second");
  Wait(1);
  EXPECT_EQ(Stored(node).size(), 2);
  Wait(2);
  EXPECT_EQ(Asked(), 1);
  EXPECT_TRUE(Stored(node).contains("first")) << "another challenge changes nothing about it";
  EXPECT_FALSE(Stored(node).contains("second"));

  Wait(17);  // nobody answers
  EXPECT_EQ(Asked(), 0);
  EXPECT_EQ(Stored(node), nullptr);
  EXPECT_FALSE(player->Get<FriendChallengeManager>().receivedInvite);

  Challenge("third");
  WaitUntil([] { return Asked() == 1; });
  Write(node + "/third", nullptr);  // taken back
  WaitUntil([] { return Asked() == 0; });
}

TEST_F(FriendChallengesTest, NoBannerLiesOverTheQuestion) {
  Listen();
  const auto isShown = [this] { return world->Find<NotificationController>() != nullptr; };
  for (const double before : {0.2, 1.0, 2.55}) {  // it comes, stays, and goes
    NotificationController::ShowPlayer("7", "New friend", "Bob");
    Wait(before);
    ASSERT_TRUE(isShown());
    Challenge("first");
    WaitUntil([] { return Asked() == 1; });
    Wait(0.1);
    EXPECT_FALSE(isShown()) << before;
    Wait(3);
    Write(node + "/first", nullptr);
    WaitUntil([] { return Asked() == 0; });
    Wait(0.5);
    EXPECT_EQ(isShown(), before < 2) << "nobody had read it";
    Wait(3);
  }
}

TEST_F(FriendChallengesTest, WhoTypesOrWaitsOrReadsTheRulesHasTimeToAnswer) {
  auto& field = world->Root().AddChild("field").Add<TextField>();
  Listen();
  field.TakeFocus();
  Challenge("long");
  WaitUntil([] { return Asked() == 1; });
  EXPECT_FALSE(field.Focused()) << "the keyboard would cover the question";
  {
    const LoadingView loading;  // of what was bought just before
    Wait(10);
  }
  Wait(10);
  EXPECT_EQ(Asked(), 1);
  world->Find<FriendChallengeRecievedPopup>()->RulesButtonPressed();
  Wait(40);
  EXPECT_EQ(Asked(), 1);
  Wait(45);
  EXPECT_EQ(Asked(), 0) << "the friend doesn't wait for ever";
  EXPECT_NE(CustomRule::LabelOf(CustomRule::TurnTime, 90), CustomRule::LabelOf(CustomRule::TurnTime, 60));
}

TEST_F(FriendChallengesTest, OfTwoWhoChallengeEachOtherOneIsAsked) {
  Listen();
  for (const auto& [opponent, asked] : {std::pair("9", 0), std::pair("0", 1)}) {
    const Ref<FriendChallengePopup> own = FriendChallengePopup::Open({.custId = opponent}, {}, {});
    Challenge("crossing", {{"custId", opponent}});
    Wait(2);
    EXPECT_EQ(Asked(), asked);
    EXPECT_EQ(bool(own), !asked);
    Write(node + "/crossing", nullptr);
    if (own) own->CancelRequestButtonPressed();
    Wait(2);
  }
}

TEST_F(FriendChallengesTest, WhatCannotBeReadGoesAndTauntsAreShown) {
  Listen();
  Challenge("broken", {{"gameType", "many"}});
  Challenge("unplayable", {{"customRules", {{"energyPerTurn", 0}}}});
  Write(node + "/nonsense", 5);
  WaitUntil([this] { return Stored(node).is_null(); });
  EXPECT_EQ(Asked(), 0);

  Write(node + "/taunt", {{"tauntID", "x"}, {"nickname", "Bob"}, {"custId", "7"}, {"type", "text"}});
  WaitUntil([] { return World::Current().Root().GetInChildren<TauntNotificationController>() != nullptr; });
  Wait(3);
  EXPECT_FALSE(Stored(node).is_null());
  Wait(3);
  EXPECT_TRUE(Stored(node).is_null());
}

TEST_F(FriendChallengesTest, RulesOfOthersAreCutToWhatTheEditorMakes) {
  LeagueRules sent;
  sent.numberOfRounds = 98;
  sent.numberOfTurns = 0;
  sent.startingEnergy = 1'000'000;
  sent.minimumEnergy = 50;
  sent.energyCap = 20;
  sent.maxPowerPerTurn = -1;
  sent.turnDuration = -5;
  sent.abilities.resize(50);
  const std::string known = DatabaseManager::GetCollectionsWithCards().front()->code;
  sent.featuredCollectionsV3 = {{"../x", 1}, {known, 1'000'000}, {known, 2}};
  const LeagueRules sound = CustomRule::Sound(sent);
  EXPECT_EQ(RulesCodes::RulesString(sound), "5-3-999-20-20-7-9999-" + known + "_999");
  EXPECT_EQ(sound.turnDuration, 0);
  EXPECT_TRUE(sound.abilities.empty());
  const LeagueRules never{.energyPerTurn = 0, .energyCap = 5, .turnDuration = 1};  // under an old code
  EXPECT_EQ(CustomRule::Sound(never).WhyUnplayable(), "");
  EXPECT_EQ(RulesCodes::RulesString({}), "5-3-7-0--1-7-9999");
}

TEST_F(FriendChallengesTest, EveryChangeForgetsTheCode) {
  const CollectionList collections = DatabaseManager::GetCollectionsWithCards();
  CustomRulesDraft draft;
  const std::function<void()> changes[] = {
      [&] { draft.Choose(CustomRule::Rounds, 3); },
      [&] { draft.Feature(0, collections[0]->code); },
      [&] { draft.SetBoost(0, 5); },
      [&] { draft.Feature(1, collections[1]->code); },
      [&] { draft.Feature(0, collections[1]->code); },  // moves there
      [&] { draft.RemoveFeatured(0); },
      [&] { draft.Reset(CustomRule::Rounds); },
      [&] { draft.Clear(); },
  };
  for (size_t i = 0; i < std::size(changes); ++i) {
    draft.currrentCode = "CODE";
    changes[i]();
    EXPECT_EQ(draft.currrentCode, "") << i;
  }
  EXPECT_TRUE(draft.IsEmpty());
  draft.Choose(CustomRule::TurnTime, 45);
  draft.currrentCode = "CODE";
  draft.Choose(CustomRule::TurnTime, 45);
  EXPECT_EQ(draft.currrentCode, "CODE") << "nothing has changed";
}

TEST_F(FriendChallengesTest, TheSameRulesHaveTheSameCode) {
  LeagueRules rules;
  rules.numberOfRounds = 3;
  rules.energyCap = 0;  // as "none" can be typed
  std::string code, again;
  Run([&] { return RulesCodes::CodeOf(rules, code); });
  Run([&] { return RulesCodes::CodeOf(rules, again); });
  EXPECT_TRUE(RulesCodes::IsCode(code)) << code;
  EXPECT_EQ(again, code);
  std::optional<LeagueRules> found;
  bool answered = false;
  Run([&] { return RulesCodes::RulesOf(code, found, answered); });
  ASSERT_TRUE(found);
  EXPECT_EQ(found->numberOfRounds, 3);
  for (const char* wrong : {"ABCDEFGHI", "../../abc", ""}) {
    Run([&] { return RulesCodes::RulesOf(wrong, found, answered); });
    EXPECT_FALSE(found) << wrong;
  }
  EXPECT_TRUE(answered);
  services->network->faults.offline = true;
  Run([&] { return RulesCodes::RulesOf(code, found, answered); });
  EXPECT_FALSE(answered) << "it may exist";
  services->network->faults = {};

  // Somebody has led these rules to others.
  rules.numberOfRounds = 1;
  Write("custom_rules_keys/" + RulesCodes::RulesString(rules), code);
  Run([&] { return RulesCodes::CodeOf(rules, again); });
  EXPECT_TRUE(RulesCodes::IsCode(again));
  EXPECT_NE(again, code);
}

}  // namespace
