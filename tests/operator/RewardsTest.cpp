#include <set>

#include "operator/TestOperator.h"

namespace {

struct RewardsTest : testing::Test {
  TestOperator test;
  TestPlayer ada{test};

  Response Ask(const std::string& path) { return test.Ask("GET", "rewards/" + path, {}, ada.Session()); }
  Json Get(const std::string& path) {
    const Response response = Ask(path);
    EXPECT_EQ(response.status, 200) << path << ": " << response.body;
    return ParseJson(response.body);
  }
  int Problem(const std::string& path) { return ParseJson(Ask(path).body).at("error").at("code").get<int>(); }
  size_t Packs() { return ada.Read("pack/" + ada.customer).size(); }
};

TEST_F(RewardsTest, APackHoldsTheRarityItPromises) {
  const Json models = ada.Read("pack_model");
  const auto bestOf = [&](int model) {
    int best = 0;
    test.host.Change([&] {
      const int64_t pack = test.host.packs.Grant(ada.customer, model, test.now);
      for (const Json& row : test.host.packs.Open(ada.customer, pack, test.now))
        if (row.contains("cmid"))
          best =
              std::max(best, test.host.catalogue->FindCard(std::stoi(row["cmid"].get<std::string>()))->tier);
    });
    return best;
  };
  for (const auto& [id, model] : models.items())
    for (int i = 0; i < 40; ++i) ASSERT_GE(bestOf(std::stoi(id)), model.at("attributes").at("atLeast")) << id;
}

TEST_F(RewardsTest, APackHoldsNoCardTwice) {
  const Json models = ada.Read("pack_model");
  for (const auto& [id, model] : models.items()) {
    if (model.at("attributes").contains("starter")) continue;
    for (int i = 0; i < 40; ++i)
      test.host.Change([&, id = id] {
        std::set<std::string> cards;
        const int64_t pack = test.host.packs.Grant(ada.customer, std::stoi(id), test.now);
        for (const Json& row : test.host.packs.Open(ada.customer, pack, test.now))
          if (row.contains("cmid")) EXPECT_TRUE(cards.insert(row["cmid"].get<std::string>()).second) << id;
      });
  }
}

TEST_F(RewardsTest, PacksForLevelsAndEventsBringCardsOfTheirOwn) {
  for (const auto& [model, source] : {std::pair(15, "level"), {17, "limited"}}) {
    for (const auto& card : test.host.catalogue->Cards()) {
      if (card->acquire != source) continue;
      test.host.Change([&, model = model] {
        const int64_t pack = test.host.packs.Grant(ada.customer, model, test.now);
        test.host.packs.Open(ada.customer, pack, test.now);
      });
    }
    for (const auto& card : test.host.catalogue->Cards())
      if (card->acquire == source) EXPECT_EQ(test.host.ownership.Cards(ada.customer, card->id).count, 1);
  }
}

TEST_F(RewardsTest, ATimedRewardComesOnceInItsPeriod) {
  const size_t packs = Packs();
  const Json claim = Get("period/claim/20");
  EXPECT_LT(claim["reward"]["index"], claim["reward"]["count"]);
  EXPECT_NE(Ask("period/claim/20").status, 200);
  EXPECT_EQ(Packs(), packs + 1);
  test.now = claim["nextReward"];
  ada.Return();
  EXPECT_TRUE(Get("period/channels")[0]["canClaim"]);
  EXPECT_EQ(Get("period/claim/20")["number"], 2);
  test.now -= 365 * 86'400'000LL;
  ada.Return();
  EXPECT_EQ(Get("period/claim/20")["number"], 3) << "the operator's clock was a year ahead";
  EXPECT_NE(Ask("period/claim/20").status, 200);
}

TEST_F(RewardsTest, TheDaysRewardWaitsAtTheSameHourOrEarlier) {
  Get("period/claim/30");
  EXPECT_NE(Ask("period/claim/30").status, 200);
  test.now += 23 * 3'600'000LL;
  ada.Return();
  EXPECT_EQ(Get("period/claim/30")["number"], 2);
}

TEST_F(RewardsTest, ASpinIsPaidOnceHoweverOftenItIsSent) {
  EXPECT_NE(Ask("consumable/claim/50/a").status, 200);  // there is no golden spin to spend
  test.host.Change([&] { test.host.customers.Pay(ada.customer, "2002", 2); });
  const Json reward = Get("consumable/claim/50/a");
  EXPECT_EQ(Get("consumable/claim/50/a"), reward);
  EXPECT_EQ(test.host.customers.Balance(ada.customer, "2002"), 1);
}

TEST_F(RewardsTest, ALevelPaysOnce) {
  EXPECT_TRUE(Get("level/unclaimed").empty());
  EXPECT_NE(Ask("level/claim/2").status, 200);
  test.host.Change([&] { test.host.customers.GainXp(ada.customer, 300, test.now); });
  EXPECT_EQ(Get("level/unclaimed"), Json::array({2, 3}));
  Get("level/claim/2");
  EXPECT_NE(Ask("level/claim/2").status, 200);
  EXPECT_EQ(Get("level/unclaimed"), Json::array({3}));
}

TEST_F(RewardsTest, CodesSayWhyTheyAreRefused) {
  const Json reward = Get("redeem/curio");
  EXPECT_EQ(reward["packs"][0]["mid"], "2");
  EXPECT_EQ(Problem("redeem/CURIO"), 209);
  EXPECT_EQ(Problem("redeem/NOSUCHCODE"), 206);
  test.now = 1'800'000'000'000;
  ada.Return();
  EXPECT_EQ(Problem("redeem/SPRING26"), 207);
}

}  // namespace
