#include "engine/data/Files.h"
#include "operator/TestOperator.h"

namespace {

struct OperatorCosmeticsTest : testing::Test, TestOperator {
  TestPlayer ada{*this};
  const std::string worn = "cust_profiles/" + ada.customer + "/avatar";

  int Mark(const Json& changes) {
    return Ask("POST", "noncon/favoriteAvatars", changes, ada.Session()).status;
  }
  std::vector<std::string> Favourites() {
    std::vector<std::string> keys;
    for (const Json& avatar : host.ownership.FavouriteAvatars(ada.customer))
      keys.push_back(avatar.at("code"));
    return keys;
  }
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

TEST_F(OperatorCosmeticsTest, FourOwnAvatarsAreFavourites) {
  using Keys = std::vector<std::string>;
  const std::string fox = "classic_avatar_fox", owl = "classic_avatar_owl", robot = "classic_avatar_robot",
                    comet = "classic_avatar_comet", octopus = "classic_avatar_octopus";
  EXPECT_NE(Mark({{"avatar_narwhal", true}}), 200);
  EXPECT_NE(Mark({{fox, true}, {"avatar_narwhal", true}}), 200);
  EXPECT_EQ(Favourites(), Keys()) << "all or nothing";
  EXPECT_EQ(Mark({{fox, true}, {owl, true}, {robot, true}, {comet, true}}), 200);
  EXPECT_NE(Mark({{octopus, true}}), 200) << "a fifth";
  EXPECT_EQ(Mark({{octopus, true}, {owl, false}}), 200);
  EXPECT_EQ(Favourites(), (Keys{fox, octopus, robot, comet})) << "in its place";
}

TEST_F(OperatorCosmeticsTest, AllAvatarsAndBackgroundsCanBeHad) {
  std::map<std::string, Json> products;
  for (const Json& product : ParseJson(ReadFile(host.Files() / "content/products.json")).at("products"))
    products[product.at("id")] = product;
  for (const auto& cosmetic : host.catalogue->Cosmetics()) {
    if (cosmetic.category == "Classic" || cosmetic.type == "taunt") continue;
    if (cosmetic.product.empty()) {
      EXPECT_GT(cosmetic.level, 0) << cosmetic.key;
    } else {
      const Json held = ValueOr(products[cosmetic.product], "cosmetics", Json::array());
      EXPECT_TRUE(std::ranges::count(held, Json(cosmetic.key))) << cosmetic.key;
    }
  }
}

}  // namespace
