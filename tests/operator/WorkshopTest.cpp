#include "operator/Workshop.h"

#include "operator/TestOperator.h"

namespace {

struct WorkshopTest : testing::Test, TestOperator {
  TestPlayer ada{*this};
  // New players have three copies of the first card of each album.
  std::vector<std::string> duplicates;

  WorkshopTest() {
    for (const auto& card : host.catalogue->Cards())
      if (Owned(card->code).count == 3) duplicates.push_back(card->code);
    EXPECT_EQ(duplicates.size(), 9u);
  }
  Ownership::Copies Owned(const std::string& code) {
    return host.ownership.Cards(ada.customer, host.catalogue->FindCard(code)->id);
  }
  Json Craft(const std::vector<std::string>& cards, int generator = 0) {
    Json body = {{"cards", cards}};
    if (generator) body["earlyCompletionCode"] = generator;
    return Get("POST", "fusion/start/101", body, ada.Session());
  }
  int Try(const char* method, const std::string& path, const Json& body = {}) {
    return Ask(method, path, body, ada.Session()).status;
  }
  std::string Job(const Json& started) { return std::to_string(started.at("fusionId").get<int>()); }
};

TEST_F(WorkshopTest, NineDuplicatesBecomeOneCardOnce) {
  const Json match = Get("POST", "fusion/match/", {{"cards", duplicates}}, ada.Session());
  EXPECT_EQ(match.at("formulaId"), 101);
  const Json job = Craft(duplicates, 6001);
  EXPECT_EQ(job.at("dateReady").get<int64_t>() - now, match.at("fuseTime").get<int64_t>() * 500);
  EXPECT_EQ(host.customers.Balance(ada.customer, "6001"), 0);
  EXPECT_EQ(Owned(duplicates[0]).Free(), 2);

  EXPECT_EQ(Try("PUT", "fusion/claim/" + Job(job)), 400) << "it isn't ready";
  now = job.at("dateReady");
  ada.Return();
  EXPECT_EQ(Try("DELETE", "fusion/cancel/" + Job(job)), 400) << "it is ready";
  const Json claim = Get("PUT", "fusion/claim/" + Job(job), {}, ada.Session());
  const auto& made =
      *host.catalogue->FindCard(std::stoi(claim.at("products").at("card_model").items().begin().key()));
  EXPECT_EQ(made.tier, 1);
  EXPECT_GE(Owned(made.code).count, 1);
  EXPECT_EQ(Owned(duplicates[0]).count, 2);
  EXPECT_EQ(Owned(duplicates[0]).locked, 0);
  EXPECT_EQ(Try("PUT", "fusion/claim/" + Job(job)), 400) << "claimed twice";
}

TEST_F(WorkshopTest, GivingUpBringsCardsAndGeneratorBack) {
  const Json job = Craft(duplicates, 6000);
  const TestPlayer eve(*this);
  EXPECT_EQ(Ask("DELETE", "fusion/cancel/" + Job(job), {}, eve.Session()).status, 400) << "somebody else's";
  EXPECT_EQ(Try("DELETE", "fusion/cancel/" + Job(job)), 200);
  EXPECT_EQ(host.customers.Balance(ada.customer, "6000"), 3);
  EXPECT_EQ(Owned(duplicates[0]).Free(), 3);
}

TEST_F(WorkshopTest, AJobBegunWithAFastClockIsReadyOnceTheClockIsRight) {
  const Json job = Craft(duplicates);
  now -= 400LL * 24 * 3600'000;
  const Json slot = Get("GET", "fusion/containers", {}, ada.Session())[0];
  EXPECT_LE(slot.at("fusion").at("dateReady"), now);
  EXPECT_EQ(Try("PUT", "fusion/claim/" + Job(job)), 200);
}

TEST_F(WorkshopTest, TakesOnlyWhatThePlayerCanGive) {
  const std::string first = duplicates[0], path = "fusion/start/101";
  EXPECT_EQ(Try("POST", path, {{"cards", std::vector<std::string>(9, first)}}), 400)
      << "only three are owned";
  EXPECT_EQ(Try("POST", path, {{"cards", {first}}}), 400) << "one card";
  std::vector<std::string> cards = duplicates;
  cards[0] = "FOODCHAIN";
  EXPECT_EQ(Try("POST", path, {{"cards", cards}}), 400) << "a fusion card";
  EXPECT_EQ(Try("POST", "fusion/start/103", {{"cards", duplicates}}), 400) << "worth less than that";
  EXPECT_EQ(Try("POST", path, {{"cards", duplicates}, {"earlyCompletionCode", 6003}}), 400) << "no generator";
  Try("PUT", "album/card/protect/" + std::to_string(host.catalogue->FindCard(first)->id));
  EXPECT_EQ(Try("POST", path, {{"cards", duplicates}}), 400) << "protected";
  Try("PUT", "album/card/unprotect/" + std::to_string(host.catalogue->FindCard(first)->id));
  EXPECT_EQ(Owned(duplicates[1]).Free(), 3) << "nothing was taken meanwhile";
  Craft(duplicates);
  EXPECT_EQ(Try("POST", path, {{"cards", duplicates}}), 400) << "the free slot is busy";
}

TEST_F(WorkshopTest, AFusionWhoseClaimWasLostGoesOn) {
  constexpr int formula = 2;  // of FOODCHAIN
  for (const auto& [code, copies] : host.catalogue->FindCard("FOODCHAIN")->madeBy->from)
    host.ownership.ChangeCards(ada.customer, host.catalogue->FindCard(code)->id, {.count = copies}, now);
  const std::string start = "fusion/start/" + std::to_string(formula);
  const Json job = Get("PUT", start, {}, ada.Session());
  const Json formulaNow = Get("GET", "fusion/formula/2", {}, ada.Session());
  for (const Json& ingredient : formulaNow.at("card_model"))
    EXPECT_GE(ingredient.at("available"), ingredient.at("required"));
  const std::string made = std::to_string(host.catalogue->FindCard("FOODCHAIN")->id);
  const Json cards = Get("GET", "cards/summary/modifiedAfter/0", {}, ada.Session()).at("cards");
  const Json& progress = cards.at(made).at(5).at("fuseReady").front();
  EXPECT_EQ(progress.at("have"), progress.at("need")) << "so that the player finds it";
  EXPECT_EQ(Get("PUT", start, {}, ada.Session()).at("fusionId"), job.at("fusionId"));
  Get("PUT", "fusion/claim/" + Job(job), {}, ada.Session());
  EXPECT_EQ(Owned("FOODCHAIN").count, 1);
  EXPECT_EQ(Try("PUT", start), 400) << "the ingredients are gone";
}

TEST_F(WorkshopTest, AFusionTakesOnlyTheIngredientsThatThePlayerSaw) {
  Json seen = Json::object();
  for (const auto& [code, copies] : host.catalogue->FindCard("FOODCHAIN")->madeBy->from) {
    const int card = host.catalogue->FindCard(code)->id;
    host.ownership.ChangeCards(ada.customer, card, {.count = copies + 1}, now);
    seen[std::to_string(card)] = copies;
  }
  const std::string start = "fusion/start/2", first = seen.begin().key();
  Json fewer = seen, others = seen, dearer = seen;
  fewer.erase(first);
  others["1101"] = 1;
  dearer[first] = seen[first].get<int>() + 1;
  for (const Json& old : {fewer, others, dearer, Json::object()}) {
    const Response refusal = Ask("PUT", start, {{"ingredients", old}}, ada.Session());
    EXPECT_EQ(refusal.status, 400) << old;
    const Json error = ParseJson(refusal.body)["error"];
    EXPECT_EQ(error["code"], 409);
    EXPECT_EQ(error["custMessage"], "The ingredients have changed. Nothing was taken.");
  }
  for (const auto& [card, copies] : seen.items())
    EXPECT_EQ(host.ownership.Cards(ada.customer, std::stoi(card)).fusing, 0);
  const Json job = Get("PUT", start, {{"ingredients", seen}}, ada.Session());
  EXPECT_EQ(Get("PUT", start, {{"ingredients", fewer}}, ada.Session()), job)
      << "what has begun takes no more";
}

TEST_F(WorkshopTest, GeneratorsAreSoldForCoinsAndGems) {
  const auto buy = [&](const char* product, const char* currency, int price) {
    return Try("POST", "store/purchase/ITC",
               {{"productId", product}, {"currencyId", currency}, {"price", price}});
  };
  EXPECT_EQ(buy("generator_fast", "0", 400), 200);
  EXPECT_EQ(buy("generator_fast", "4000", 400), 400) << "cheaper in the other currency";
  EXPECT_EQ(buy("generator_fast", "0", 400), 200);
  EXPECT_EQ(buy("generator_fast", "0", 400), 400) << "the coins are spent";
  EXPECT_EQ(host.customers.Balance(ada.customer, "6001"), 3);
  EXPECT_EQ(host.customers.Balance(ada.customer, "0"), 200);
  EXPECT_EQ(buy("generator_instant", "4000", 30), 200);
  EXPECT_EQ(host.customers.Balance(ada.customer, "4000"), 20);
  EXPECT_EQ(host.customers.Balance(ada.customer, "0"), 200);
}

}  // namespace
