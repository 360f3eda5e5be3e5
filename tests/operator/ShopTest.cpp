#include "operator/Shop.h"

#include "engine/data/Files.h"
#include "operator/TestOperator.h"

namespace {

struct OperatorShopTest : testing::Test, TestOperator {
  TestPlayer ada{*this};

  int64_t Has(const std::string& currency) { return host.customers.Balance(ada.customer, currency); }
  void Give(const std::string& currency, int64_t amount) {
    host.Change([&] { host.customers.Pay(ada.customer, currency, amount); });
  }
  size_t Packs() { return ada.Read("pack/" + ada.customer).size(); }
  Json Product(const std::string& id) {
    for (const Json& product : Get("GET", "store/products/full/ITC", {}, ada.Session()))
      if (product.at("storeId") == id) return product;
    return nullptr;
  }
  Response Try(const std::string& id, const std::string& currency, int64_t price,
               const std::string& once = "") {
    Headers headers = ada.Session();
    if (!once.empty()) headers["requestId"] = once;
    return Ask("POST", "store/purchase/ITC", {{"productId", id}, {"currencyId", currency}, {"price", price}},
               headers);
  }
  int Problem(const Response& response) {
    return response.status == 200 ? 0 : ParseJson(response.body).at("error").at("code").get<int>();
  }
};

TEST_F(OperatorShopTest, APurchaseIsPaidOnceHoweverOftenItIsSent) {
  const size_t packs = Packs();
  const Response bought = Try("pack_sea", "0", 450, "a");
  ASSERT_EQ(bought.status, 200) << bought.body;
  EXPECT_EQ(Try("pack_sea", "0", 450, "a").body, bought.body);
  EXPECT_EQ(Has("0"), 550);
  EXPECT_EQ(Packs(), packs + 1);
  const int64_t pack = ParseJson(bought.body).at("products").at("packs")[0].at("ids")[0];
  const Json rows = Get("PUT", "store/pack/" + std::to_string(pack), {}, ada.Session());

  const Json history = Get("GET", "store/packPurchaseHistory", {}, ada.Session());
  ASSERT_EQ(history.size(), 1u);
  EXPECT_EQ(history[0][0], now / 1000);
  EXPECT_EQ(history[0][1], "Ocean Pack");
  EXPECT_EQ(history[0][3].size(), rows.size()) << "an album's pack holds nothing but cards";
}

TEST_F(OperatorShopTest, ThePremiumTrackIsSoldOnceASeasonAndNotOnItsLastDay) {
  Give("4000", 1950);
  const auto buy = [&] { return Problem(Try("season_pass", "4000", 500)); };
  EXPECT_EQ(buy(), 0);
  EXPECT_TRUE(host.seasonPass.HasPremium(ada.customer, now));
  EXPECT_EQ(buy(), Shop::noLongerSold);
  EXPECT_TRUE(Product("season_pass").is_null());
  const Season season = host.seasons.At(Channel::League, now);
  now = season.next + 1;
  ada.Return();
  EXPECT_EQ(buy(), 0) << "the next one";
  now += host.seasonPass.TimeLeft(now);
  ada.Return();
  EXPECT_EQ(buy(), Shop::noLongerSold);
  EXPECT_EQ(Has("4000"), 1000);
}

TEST_F(OperatorShopTest, WhatIsRefusedCostsNothing) {
  const size_t packs = Packs();
  EXPECT_EQ(Problem(Try("pack_sea", "0", 400)), Shop::priceChanged);
  EXPECT_EQ(Problem(Try("pack_sea", "0", -1)), Shop::priceChanged);
  EXPECT_NE(Problem(Try("pack_sea", "4000", 450)), 0) << "another currency";
  EXPECT_NE(Problem(Try("pack_gold_plated", "0", 0)), 0);
  EXPECT_EQ(Problem(Try("theme_museum", "4000", 900)), Customers::notEnoughCurrency);
  EXPECT_EQ(Has("0"), 1000);
  EXPECT_EQ(Has("4000"), 50);
  EXPECT_EQ(Packs(), packs);
  EXPECT_TRUE(Get("GET", "store/packPurchaseHistory", {}, ada.Session()).empty());
}

TEST_F(OperatorShopTest, AOneOffIsSoldOnce) {
  Give("4000", 5000);
  ASSERT_FALSE(Product("theme_museum").is_null());
  EXPECT_EQ(Problem(Try("theme_museum", "4000", 900)), 0);
  EXPECT_TRUE(host.ownership.HasCosmetic(ada.customer, "sleeve_velvet"));
  EXPECT_TRUE(Product("theme_museum").is_null());
  EXPECT_EQ(Problem(Try("theme_museum", "4000", 900)), Shop::noLongerSold);
  EXPECT_EQ(Has("4000"), 4150);
}

TEST_F(OperatorShopTest, AnOfferEndsWhenItSaid) {
  const char* deals[] = {"deal_space", "deal_life", "deal_technology"};
  const auto deal = std::ranges::find_if(deals, [&](const char* id) { return !Product(id).is_null(); });
  ASSERT_NE(deal, std::end(deals));
  const int64_t left = Product(*deal).at("storeTimeLeft");
  EXPECT_LE(left, 24 * 3600);
  now += left * 1000 - 1000;
  ada.Return();
  EXPECT_EQ(Problem(Try(*deal, "0", 300)), 0);
  now += 1000;
  EXPECT_EQ(Problem(Try(*deal, "0", 300)), Shop::noLongerSold);
  EXPECT_TRUE(Product(*deal).is_null());
}

TEST_F(OperatorShopTest, MoneyBuysOnceItIsConfirmed) {
  const Json intent = ParseJson(Try("gems_500", "11", 0).body);
  EXPECT_TRUE(intent.at("needsConfirm").get<bool>());
  EXPECT_EQ(Has("4000"), 50);
  const std::string confirm = "store/confirm/" + intent.at("purchaseId").get<std::string>();
  const TestPlayer eve(*this);
  EXPECT_NE(Ask("POST", confirm, {}, eve.Session()).status, 200) << "somebody else's";
  const Json bought = Get("POST", confirm, {}, ada.Session());
  EXPECT_EQ(Get("POST", confirm, {}, ada.Session()), bought);
  EXPECT_EQ(Has("4000"), 550);
}

TEST_F(OperatorShopTest, WhatWasPaidOnTwoDevicesIsGivenTwice) {
  const std::string phone = ParseJson(Try("LVL_SCOUT", "11", 0).body).at("purchaseId"),
                    tablet = ParseJson(Try("LVL_SCOUT", "11", 0).body).at("purchaseId");
  for (const std::string& paid : {phone, tablet}) Get("POST", "store/confirm/" + paid, {}, ada.Session());
  EXPECT_EQ(Has("4000"), 350);
  EXPECT_EQ(Problem(Try("LVL_SCOUT", "11", 0)), Shop::noLongerSold);
}

TEST(ShopContent, TheBestValueIsTheBestValue) {
  const Json prices = ParseJson(ReadFile(ProjectRoot() / "assets/prices.json"));
  std::map<std::string, std::pair<double, std::string>>
      best;  // by category: how much for one, and the ribbon
  const Json content = ParseJson(ReadFile(ProjectRoot() / "operator/content/products.json"));
  for (const Json& product : content["products"]) {
    const std::string category = product["category"];
    if (category != "Gems" && category != "Coins") continue;
    const double price = product.value("price", prices.value(product.value("sku", ""), 0.0));
    const double value = product["gives"].begin()->get<double>() / price;
    best[category] = std::max(best[category], {value, product.value("banner", "")});
  }
  EXPECT_EQ(best["Gems"].second, "VALUE");
  EXPECT_EQ(best["Coins"].second, "VALUE");
}

TEST_F(OperatorShopTest, EveryProductIsWhatItSays) {
  const Json prices = ParseJson(ReadFile(ProjectRoot() / "assets/prices.json"));
  const Json categories = Get("GET", "store/categories/", {}, ada.Session());
  Give("0", 1'000'000);
  Give("4000", 1'000'000);
  for (const Json& product : Get("GET", "store/products/full/ITC", {}, ada.Session())) {
    const std::string id = product.at("storeId");
    const std::string store = product.at("storeItcProductId"), full = product.at("storeItcProductIdFull");
    EXPECT_EQ(store.empty() ? 0 : 1, prices.count(store)) << id;
    EXPECT_EQ(full.empty() ? 0 : 1, prices.count(full)) << id;
    EXPECT_EQ(Get("GET", "store/packInfo/" + id, {}, ada.Session()).at("dropRate").get<std::string>().empty(),
              product.at("attributes").at("info") == "0");
    const std::string currency =
        store.empty() ? product.at("currencyDescription") == "Gems" ? "4000" : "0" : "11";
    EXPECT_EQ(Problem(Try(id, currency, product.at("storePriceCurrent"))), 0) << id;
  }
}

}  // namespace
