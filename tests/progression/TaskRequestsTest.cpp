#include "progression/tasks/TaskRequests.h"

#include "account/TestGame.h"
#include "services/Services.h"
#include "social/referrals/ReferralRewardRequests.h"

namespace {

TEST(TaskRequests, WhatNoScreenAsksIsAnswered) {
  TestHost host;
  TemporaryFolder folder;
  TestGame game(host, folder.path);
  game.SignInAsGuest();
  const auto ask = [&]<class Request>(const Sent<Request>& sent) {
    EXPECT_TRUE(game.Until([&] { return sent.Ready(); }));
    return sent.Value();
  };
  EXPECT_EQ(ask(Send<TasksDetailRequest>("BG_002"))->answer.Section(TaskType::BEGINNER).quests.size(), 1);
  EXPECT_FALSE(
      ask(Send<TasksSpecialQuestsRequest>())->answer.at(0).Section(TaskType::SPECIAL).quests.empty());
  EXPECT_TRUE(ask(Send<ClaimAchievementRequest>("playGame", 5, 7))->succeeded);
  EXPECT_TRUE(ask(Send<ClaimAchievementRequest>("playGame", 5))->answer.reward.pack.empty());
  EXPECT_TRUE(ask(Send<AchievementDetailRequest>("playGame"))->succeeded);
  EXPECT_TRUE(ask(Send<AchievementSummaryRequest>(2))->succeeded);
  EXPECT_TRUE(ask(Send<LeaveChallengeRequest>("playGame"))->succeeded);
  Services::Current().preferences.SetText("referee", "ada");
  EXPECT_FALSE(ask(Send<ReferralPostRequest>())->succeeded) << "guests have no friend to thank";
}

}  // namespace
