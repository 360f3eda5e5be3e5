#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "battle/requests/BattleRequests.h"
#include "battle/view/end/AvatarClashOutroController.h"
#include "battle/view/end/GameOutroControllerV3.h"
#include "battle/view/end/QuotePopup.h"
#include "battle/view/end/TrophiesGroup.h"
#include "battle/view/taunts/TauntHelper.h"
#include "cards/db/DatabaseManager.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Templates.h"
#include "social/friends/FriendRequests.h"

namespace {

struct EndScreenTest : testing::Test, PlayerWorld {
  Object* screen = nullptr;

  EndScreenTest() {
    CustomerManager::Instance();
    Backend::Current().sessions = &sessions;  // not that manager's: it knows nobody
  }
  // The end of a match that the backend has never heard of, or of one that doesn't count.
  void Show(GameStaticData::GameType type, bool won) {
    GameStaticData::ClearData();
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->gameType = type;
    GameStaticData::gameConfig->isPracticeGame = type == GameStaticData::GameType::PRACTICE;
    GameStaticData::gameConfig->gameID = "unknown";
    GameStaticData::gameOutcome = std::make_shared<GameOutcome>();
    GameStaticData::gameOutcome->gameWon = won;
    screen = &Templates::Create("GameOutroAnimationViewV3", world->Root());
  }
  bool IsShown(const char* part) { return screen->Find(part)->ActiveInHierarchy(); }
};

TEST_F(EndScreenTest, TellsWhoHasWonAlsoWhileTheBackendCantBeTold) {
  for (const auto type : {GameStaticData::GameType::PRACTICE, GameStaticData::GameType::CASUAL}) {
    const bool isTold = type == GameStaticData::GameType::PRACTICE;
    services->network->faults.offline = !isTold;
    Show(type, true);
    Wait(1);
    EXPECT_FALSE(IsShown("winnerPopup"));  // the players still fight
    Wait(5);
    EXPECT_TRUE(IsShown("winnerPopup"));
    EXPECT_EQ(IsShown("buttonsContainer"), isTold);
    EXPECT_EQ(IsShown("noInternetView"), !isTold);
    screen->Destroy();
    Wait(0.1);
  }
}

TEST_F(EndScreenTest, NothingLeadsOnWhileTheResultIsToldOnceMore) {
  services->network->faults.offline = true;
  Show(GameStaticData::GameType::CASUAL, true);
  for (int i = 0; i < 60 && !IsShown("winnerPopup"); ++i) Wait(0.1);
  ASSERT_TRUE(IsShown("noInternetView"));
  services->network->faults = {.delay = 6};
  screen->Find("retryButton")->Get<Button>()->Click();
  Wait(5);  // the buttons' time
  EXPECT_FALSE(IsShown("buttonsContainer") || IsShown("noInternetView"));
  EXPECT_TRUE(IsShown("loadingSpinner"));
  services->network->faults.offline = true;
  WaitUntil([&] { return IsShown("noInternetView"); });
  EXPECT_FALSE(IsShown("buttonsContainer"));
}

TEST_F(EndScreenTest, NobodyWaitsForAConnectionThatWasLostOnTheWay) {
  services->network->faults.delay = 1;
  Show(GameStaticData::GameType::CASUAL, true);
  Wait(0.5);
  services->network->faults.offline = true;
  WaitUntil([&] { return IsShown("noInternetView") && IsShown("winnerPopup"); });
  services->network->faults = {.delay = 6};
  Wait(1);
  EXPECT_FALSE(IsShown("noInternetView")) << "it goes on by itself";
}

TEST_F(EndScreenTest, ASilentLineHoldsNobody) {
  services->network->faults.silent = true;
  Show(GameStaticData::GameType::CASUAL, true);
  Wait(10);
  EXPECT_TRUE(IsShown("noInternetView") && IsShown("winnerPopup"));
  services->network->faults = {};
  WaitUntil([&] { return IsShown("buttonsContainer"); });
  EXPECT_FALSE(IsShown("noInternetView"));
}

TEST_F(EndScreenTest, NoDialogRepeatsThatTheResultWaits) {
  services->network->faults = {.lostAnswers = 100, .only = "battle/"};
  Show(GameStaticData::GameType::CASUAL, false);
  GameStaticData::gameOutcome->winCondition = GameOutcome::WinCondition::TIMEOUT;  // it may be void
  Wait(40);
  EXPECT_TRUE(IsShown("noInternetView"));
  EXPECT_EQ(overlay.errors, std::vector<std::string>());
}

TEST_F(EndScreenTest, WhatTheOpponentSaysIsHeardOverTheResultOnly) {
  Show(GameStaticData::GameType::CASUAL, true);
  Wait(6);
  const auto say = [&](const Json& taunt) {
    services->rooms->playerPropertiesChanged({.userId = "1010"}, {{TauntHelper::postGameTaunt, taunt}});
    Wait(0.5);
    return IsShown("opponentTaunt");
  };
  const std::string known = DatabaseManager::GetNonConsWithCategory("Classic").front()->key;
  EXPECT_FALSE(say("never heard"));
  EXPECT_FALSE(say(Json::array()));
  EXPECT_TRUE(say(known));
  Wait(7);
  AppStaticData::Get().disabledTaunts = true;
  EXPECT_FALSE(say(known));
  AppStaticData::Get().disabledTaunts = false;
  player->Get<BlockedUsers>().users = {{.blocked = 1010}};
  EXPECT_FALSE(say(known));
}

// From there on the opponent's words come as a banner, as to anybody who has left.
TEST_F(EndScreenTest, WhoGoesOnToTheRewardsLeavesTheRoom) {
  const auto& rooms = services->rooms;
  rooms->Connect({.userId = player->custId});
  rooms->CreateRoom("match", {});
  host.matches.Start(player->custId, "match", {{"ai_opponent", true}}, "en_GB", host.Now());
  Show(GameStaticData::GameType::CASUAL, true);
  GameStaticData::gameConfig->gameID = "match";
  WaitUntil([&] { return IsShown("homeButton"); });  // there are rewards
  EXPECT_TRUE(rooms->Room());
  screen->Find("nextButton")->Get<Button>()->Click();
  EXPECT_FALSE(rooms->Room());
}

TEST_F(EndScreenTest, AMatchThatOutlivesItsSeasonShowsNoPlaceInTheNext) {
  for (const bool isOver : {false, true}) {
    const std::string id = isOver ? "last" : "first";
    const auto bot = Send<BattleBotRequest>(int64_t{1000}, int64_t{100}, 3000, 0);
    WaitUntil([&] { return bot.Ready(); });
    const std::string opponent = std::to_string(bot.Value()->answer.customerId);
    host.matches.Start(player->custId, id,
                       {{"ai_opponent", true}, {"channel", 0}, {"ratingEloOpponentId", opponent}}, "en_GB",
                       host.Now());
    if (isOver) world->clock.DriveByHand(host.seasons.At(Channel::League, host.Now()).next + 1000);
    Show(GameStaticData::GameType::LEAGUE, true);
    GameStaticData::gameConfig->gameID = id;
    WaitUntil([&] { return IsShown("homeButton"); });
    screen->Find("nextButton")->Get<Button>()->Click();
    Wait(1);
    EXPECT_EQ(IsShown("leagueInfoContainer"), !isOver);
    screen->Destroy();
    Wait(0.1);
  }
}

TEST_F(EndScreenTest, TrophiesFillUpAndFallOut) {
  struct Case {
    int64_t score, next, newScore;
    size_t places;
    int before, after;
  };
  constexpr int64_t start = 100;
  const Case cases[] = {{104, 110, 105, 10, 4, 5},   {104, 110, 103, 10, 4, 3},  {90, 110, 101, 10, 0, 1},
                        {120, 110, 120, 10, 10, 10}, {110, 110, 109, 10, 10, 9}, {107, 0, 108, 1, 1, 1}};
  for (const Case& each : cases) {
    auto& group =
        *Templates::Create("GameOutroAnimationViewV3", world->Root()).GetInChildren<TrophiesGroup>();
    Object& alone = world->Root().AddChild("alone");
    group.object().SetParent(alone);
    LeagueStatusTier tier, next;
    tier.thresholdScore = start;
    next.thresholdScore = each.next;
    group.SetTrophies(each.score, tier, next);
    const auto filled = [&] {
      return std::ranges::count_if(alone.GetAllInChildren<TrophyGroupTrophy>(), [](const auto* trophy) {
        const Object& image = *trophy->object().Find("trophyImage");
        return image.ActiveSelf();
      });
    };
    EXPECT_EQ(alone.GetAllInChildren<TrophyGroupTrophy>().size(), each.places);
    EXPECT_EQ(filled(), each.before);
    group.StartRoutine(group.ChangeTrophies(each.newScore - start, 0.5));
    Wait(5);
    EXPECT_EQ(filled(), each.after) << each.score << " to " << each.newScore;
    alone.Destroy();
    Wait(0.1);
  }
}

TEST_F(EndScreenTest, NobodyIsInvitedTwiceOrWhileBlocked) {
  Show(GameStaticData::GameType::CASUAL, true);
  GameStaticData::opponentData = std::make_shared<PlayerData>();
  GameStaticData::opponentData->custId = "1010";
  GameStaticData::opponentData->nickname = "NorthStar";
  const auto& invite = *screen->Find("addFriendButton")->Get<Button>();
  WaitUntil([&] { return IsShown("addFriendButton"); });
  Wait(0.1);
  EXPECT_TRUE(invite.Interactable());
  Send<BlockUserRequest>(TQBlockedUser{.blocked = 1010});
  Wait(1);
  EXPECT_FALSE(invite.Interactable());
  Send<UnblockUserRequest>("1010");
  Wait(1);
  EXPECT_TRUE(invite.Interactable());
  Send<AddFriendRequest>("1010", "");  // by the popup that opens there
  Wait(1);
  EXPECT_FALSE(invite.Interactable());
}

}  // namespace
