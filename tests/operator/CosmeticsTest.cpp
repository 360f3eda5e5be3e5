#include "engine/data/Files.h"
#include "engine/data/Records.h"
#include "operator/TestOperator.h"

namespace {

struct OperatorCosmeticsTest : testing::Test, TestOperator {
  TestPlayer ada{*this};
  const std::string worn = "cust_profiles/" + ada.customer + "/avatar";
};

TEST_F(OperatorCosmeticsTest, OnlyWhatIsOwnedIsWorn) {
  EXPECT_EQ(ada.Write(worn, "classic_avatar_owl"), 200);
  for (const Json& other :
       {Json("avatar_narwhal"), Json("avatar_fossil_hunter"), Json("classic_back_blue_compass"),
        Json("fk_https://elsewhere"), Json(7), Json{{"more", "classic_avatar_owl"}}})
    EXPECT_EQ(ada.Write(worn, other), 403) << other;
  EXPECT_EQ(ada.Write(worn + "/more", "classic_avatar_owl"), 403);
  EXPECT_EQ(ada.Read(worn), "classic_avatar_owl");

  host.Change([&] { host.ownership.GiveCosmetic(ada.customer, "avatar_fossil_hunter"); });
  EXPECT_EQ(ada.Write(worn, "avatar_fossil_hunter"), 200);
  const auto owned = [&] { return Get("GET", "noncon/owned", {}, ada.Session()); };
  EXPECT_EQ(owned(), Json{"avatar_fossil_hunter"});
  host.Change([&] { host.customers.GainXp(ada.customer, 125, now); });
  EXPECT_EQ(owned(), (Json{"avatar_axolotl", "avatar_fossil_hunter"})) << "reached with level 2";
  EXPECT_EQ(ada.Write(worn, "avatar_axolotl"), 200);
}

TEST_F(OperatorCosmeticsTest, AllOfThemCanBeHad) {
  std::map<std::string, Json> products;
  const Json shop = ParseJson(ReadFile(host.Files() / "content/products.json"));
  for (const Json& product : shop.at("products")) products[product.at("id")] = product;
  for (const auto& cosmetic : host.catalogue->Cosmetics()) {
    if (cosmetic.category == "Classic") continue;
    if (cosmetic.product.empty()) {
      EXPECT_GT(cosmetic.level, 0) << cosmetic.key;
    } else {
      const auto held = FromJson<std::vector<std::string>>(products[cosmetic.product].at("cosmetics"));
      EXPECT_TRUE(std::ranges::count(held, cosmetic.key)) << cosmetic.key;
    }
  }
}

}  // namespace
