#include "operator/TestOperator.h"

namespace {

struct ReferralsTest : testing::Test {
  TestOperator test;
  TestPlayer ada = TestPlayer::Named(test, "ada"), ben = TestPlayer::Named(test, "ben"),
             eve = TestPlayer::Named(test, "eve");

  Response Ask(const TestPlayer& player, const std::string& path) {
    return test.Ask("GET", "rewards/" + path, {}, player.Session());
  }
  Json Status(const TestPlayer& player) { return ParseJson(Ask(player, "referral/tiered/status/100/").body); }
  int Register(const TestPlayer& player, const std::string& code) {
    return Ask(player, "referral/tiered/register/100/" + code).status;
  }
  // For some days, and then once more.
  void Play(TestPlayer& player) {
    test.host.Change([&] {
      test.host.customers.GainXp(player.customer, 1000, test.now);
      test.host.standings.Count(player.customer, Channel::League, false, 1000, test.now);
    });
    player.Return();
  }
  size_t Packs(TestPlayer& player) { return player.Read("pack/" + player.customer).size(); }
};

TEST_F(ReferralsTest, ANewPlayerIsBroughtOnceAndByNobodyElse) {
  const std::string code = Status(ada)["referralCode"];
  EXPECT_NE(Register(ada, code), 200);
  EXPECT_NE(Register(ben, "NOBODY7"), 200);
  EXPECT_NE(Register(TestPlayer(test), code), 200);  // a guest
  const size_t packs = Packs(ben);
  const Response answer = Ask(ben, "referral/tiered/register/100/" + code);
  ASSERT_EQ(answer.status, 200);
  EXPECT_EQ(ParseJson(answer.body).at("referrer"), test.host.customers.NicknameOf(ada.customer));
  EXPECT_NE(Register(ben, code), 200);
  EXPECT_NE(Register(ben, Status(eve)["referralCode"]), 200);
  EXPECT_NE(Register(ada, Status(ben)["referralCode"]), 200);
  EXPECT_EQ(Register(eve, Status(ben)["referralCode"]), 200);
  EXPECT_NE(Register(ada, Status(eve)["referralCode"]), 200) << "a circle of three";
  EXPECT_EQ(Packs(ben), packs + 1);
  EXPECT_EQ(Status(ada)["referCount"], 0);
  EXPECT_EQ(Status(ada)["expected"][0]["custId"], ben.customer);
  EXPECT_NE(Ask(ada, "referrer/claim/" + ben.customer).status, 200) << "he hasn't played yet";
  Play(ben);
  EXPECT_EQ(Status(ada)["referCount"], 1);
  EXPECT_EQ(ada.Read("alert/" + ada.customer).begin()->at("cid"), ben.customer);
  test.Get("POST", "friends/following/" + ada.customer, Json::object(), ben.Session());
  EXPECT_EQ(ada.Read("alert/" + ada.customer).size(), 2u) << "a request doesn't hide it";
}

TEST_F(ReferralsTest, TheOperatorsPlayersBringNobody) {
  const auto name = [&](const std::string& name) {
    return test.Ask("POST", "customers/referral/" + name, {}, ben.Session()).status;
  };
  EXPECT_NE(name("TideTurner"), 200);
  test.Get("POST", "customers/" + ada.customer + "/nickname", {{"nickname", "ada-lovelace"}}, ada.Session());
  EXPECT_EQ(name("ada-lovelace"), 200);
}

TEST_F(ReferralsTest, OnlyNewPlayersAreBroughtAndOneOnEachDevice) {
  const std::string code = Status(ada)["referralCode"];
  for (TestPlayer* player : {&ben, &eve})
    test.Get("POST", "authorisation/session", {{"token", player->idToken}, {"device", "tablet"}});
  EXPECT_EQ(Register(ben, code), 200);
  EXPECT_NE(Register(eve, code), 200);
  TestPlayer mia = TestPlayer::Named(test, "mia");
  test.now += 8 * 86'400'000LL;
  mia.Return();
  EXPECT_NE(Register(mia, code), 200);
  ada.Return();
  EXPECT_EQ(Status(ada)["expected"].size(), 1u);
}

TEST_F(ReferralsTest, BlockedPlayersDontReachOneAnother) {
  test.Get("POST", "friends/blocked/" + ben.customer, {}, ada.Session());
  EXPECT_NE(Register(ben, Status(ada)["referralCode"]), 200);
  EXPECT_TRUE(ada.Read("alert/" + ada.customer).is_null());
}

TEST_F(ReferralsTest, NobodyIsBroughtByWhoHasLeft) {
  const std::string code = Status(ada)["referralCode"];
  test.Get("DELETE", "identity/account", {}, ada.Login());
  EXPECT_NE(Register(ben, code), 200);
  EXPECT_EQ(Register(ben, Status(eve)["referralCode"]), 200);
  test.Get("DELETE", "identity/account", {}, ben.Login());
  EXPECT_TRUE(Status(eve)["expected"].empty());
}

TEST_F(ReferralsTest, APhoneWithAWrongClockDoesntEndTheDaysForACode) {
  const int64_t now = test.now / 1000, days = 3 * 86'400;
  const auto write = [](TestPlayer& player, const char* name, const Json& value) {
    return player.Write("cust_profiles/" + player.customer + "/enter_referral_code_" + name, value) == 200;
  };
  EXPECT_FALSE(write(ben, "timestamp", now - 365 * 86'400));
  EXPECT_FALSE(write(ben, "timestamp", "soon"));
  for (TestPlayer* player : {&ben, &eve}) {
    EXPECT_TRUE(write(*player, "timestamp", now + days));
    EXPECT_TRUE(write(*player, "enabled_status", true));
    EXPECT_FALSE(write(*player, "enabled_status", false));
  }
  ASSERT_EQ(Register(ben, Status(ada)["referralCode"]), 200);
  EXPECT_TRUE(write(ben, "enabled_status", false));
  test.now += days * 1000;
  eve.Return();
  EXPECT_TRUE(write(eve, "enabled_status", false));
}

TEST_F(ReferralsTest, EachFriendAndEachStepPayOnce) {
  const std::string code = Status(ada)["referralCode"];
  ASSERT_EQ(Register(ben, code), 200);
  Play(ben);
  const size_t packs = Packs(ada);
  EXPECT_EQ(Ask(ada, "referrer/claim/" + ben.customer).status, 200);
  for (const auto& path : {"referrer/claim/" + ben.customer, "referrer/claim/" + eve.customer,
                           std::string("referral/tiered/claim/100/3")})
    EXPECT_NE(Ask(ada, path).status, 200) << path;
  EXPECT_EQ(Ask(ada, "referral/tiered/claim/100/1").status, 200);
  EXPECT_NE(Ask(ada, "referral/tiered/claim/100/1").status, 200);
  EXPECT_EQ(Packs(ada), packs + 2);
  EXPECT_EQ(Status(ada)["tiers"][0]["claimed"], 1);
  EXPECT_TRUE(Status(ada)["unclaimed"].empty());
}

}  // namespace
