#include "account/Currency.h"
#include "account/TestGame.h"
#include "app/LocalisationManager.h"
#include "crafting/formulas/CraftingRequests.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenAudit.h"
#include "engine/ui/Templates.h"
#include "store/adverts/WatchedAdverts.h"
#include "store/banners/BannerItems.h"
#include "store/packs/OpenPackData.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/NotEnoughCurrencyView.h"
#include "store/shop/ProductTexts.h"
#include "store/shop/ShopBuyPopupView.h"
#include "store/shop/ShopCellV2.h"
#include "ui/popups/BasicPopupController.h"

namespace {

TEST(RWProduct, ReadsWhatTheOperatorSays) {
  World world;
  const auto read = [](const char* text) { return FromJson<RWProduct>(ParseJson(text)); };
  EXPECT_EQ(read("{}").categoryV2, "Theme");
  EXPECT_EQ(read(R"({"attributes": {"order": "12"}})").order, 12);
  EXPECT_EQ(read(R"({"attributes": {"order": "x"}})").order, 0);
  EXPECT_TRUE(read(R"({"attributes": {"hidden": 1}})").hidden);
  EXPECT_TRUE(read(R"({"attributes": {"code": "big_THEME_pack"}})").IsTheme());
  EXPECT_FALSE(read(R"({"storeTimeLeft": 0})").HasEnded());
}

struct ProductsTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};
  IAPManager* shop = nullptr;

  ProductsTest() {
    InstallPlatform();
    Templates::InstallScenes(game.world);
    game.SignInAsGuest();
    shop = &game.Player().Get<IAPManager>();
  }
  ~ProductsTest() override { OpenPackData::Forget(); }

  int64_t Has(const std::string& currency) {
    return host.host.customers.Balance(game.Player().custId, currency);
  }
  void Press(const char* name) {
    ASSERT_TRUE(game.Until([&] { return game.world.Find(name) != nullptr; })) << name;
    game.world.Run(0.5, 0.1);
    game.world.Find(name)->Get<Button>()->Click();
  }
  std::optional<RWPurchase> Wait(const Answer<std::optional<RWPurchase>>& answer) {
    EXPECT_TRUE(game.Until([&] { return answer.Ready(); }));
    return answer.Ready() ? answer.Value() : std::nullopt;
  }
};

TEST_F(ProductsTest, ALostAnswerCostsOnce) {
  const RWProduct product = *shop->GetProductForCode("pack_sea");
  game.services.network->faults.lostAnswers = 2;
  game.services.network->faults.only = "store/purchase";
  const auto purchase = Wait(shop->PurchaseProduct(product));
  ASSERT_TRUE(purchase);
  EXPECT_EQ(purchase->products.packs.size(), 1u);
  EXPECT_EQ(Has("0"), 550);
  EXPECT_EQ(game.Player().coinCount, 550) << "before the balances are asked for";
}

TEST_F(ProductsTest, AnotherPriceIsToldBeforeAnythingIsTaken) {
  RWProduct product = *shop->GetProductForCode("pack_sea");
  product.currentPrice = 400;
  bool renewed = false;
  shop->changed.Add([&] { renewed = true; });
  EXPECT_FALSE(Wait(shop->PurchaseProduct(product)));
  EXPECT_EQ(Has("0"), 1000);
  EXPECT_TRUE(game.Until([&] { return renewed; }));
}

TEST_F(ProductsTest, MoneyIsTakenOnlyFromWhoAgrees) {
  const auto purchase = shop->PurchaseProduct(*shop->GetProductForCode("gems_80"));
  Press("cancelButton");
  EXPECT_FALSE(Wait(purchase));
  EXPECT_EQ(Has("4000"), 50);
}

TEST_F(ProductsTest, WhatIsPaidArrivesAndIsNotPaidTwice) {
  const RWProduct gems = *shop->GetProductForCode("gems_80");
  const auto payAndGoBack = [&] {
    const auto purchase = shop->PurchaseProduct(gems);
    ASSERT_TRUE(game.Until([&] { return game.world.Find("doneButton") != nullptr; }));
    game.services.network->faults.silent = true;
    Press("doneButton");
    game.world.Run(9, 0.1);
    Press("leaveButton");
    EXPECT_FALSE(Wait(purchase));
    Press("doneButton");  // and knows that it is paid
    game.services.network->faults = {};
  };
  payAndGoBack();
  EXPECT_TRUE(Wait(shop->PurchaseProduct(gems))) << "without another payment";
  EXPECT_EQ(Has("4000"), 130);
  EXPECT_EQ(game.Player().gemCount, 130) << "before the balances are asked for";

  payAndGoBack();
  EXPECT_TRUE(game.Until([&] { return game.world.Find("GenericNotification") != nullptr; }));
  EXPECT_TRUE(game.Until([&] { return game.Player().gemCount == 210; }));
  EXPECT_EQ(Has("4000"), 210);
  shop->PurchaseProduct(gems);
  Press("cancelButton");  // it can be bought again
}

TEST_F(ProductsTest, ProductsAreNamedInANewLanguageAtOnceAndTheBadgeFollowsFromThePrices) {
  RWProduct product = *shop->GetProductForCode("pack_sea");
  product.fullPrice = 450;
  product.currentPrice = 300;
  EXPECT_EQ(PriceTexts::DiscountOf(product), 33);
  product.currentPrice = 270;
  EXPECT_EQ(PriceTexts::DiscountOf(product), 40);
  LocalisationManager::Get().SetLanguage("de_DE");
  EXPECT_TRUE(
      game.Until([&] { return shop->GetProductForCode("theme_museum")->title == "Nacht im Museum"; }));
}

TEST_F(ProductsTest, OffersHaveRoomForTheirTextsInEveryLanguage) {
  game.world.Get<Screen>().SetPixels({1080, 1920});
  for (const Language& language : LocalisationManager::Get().Languages()) {
    LocalisationManager::Get().SetLanguage(language.key);
    const Answer<bool> read = shop->RefreshStoreData();
    ASSERT_TRUE(game.Until([&] { return read.Ready(); }));
    for (const RWProduct& product : std::vector(shop->products)) {
      auto& view = LoadBuyProductView::ShowViewWithProduct(product, "");
      game.world.Run(0.6, 0.2);
      EXPECT_THAT(ScreenAudit::Faults(), testing::IsEmpty()) << language.key << ", " << product.code;
      view.object().Destroy();
    }
  }
}

TEST_F(ProductsTest, AThemeShowsWhatItBringsAndSaysWhereThatIsPutOn) {
  for (const char* theme : {"theme_museum", "theme_deep_sea"}) {
    const RWProduct& product = *shop->GetProductForCode(theme);
    std::string told;
    for (const auto& [place, things] : ProductTexts::CosmeticsOf(product))
      told += place + ": " + things + "\n";
    EXPECT_EQ(told, "Profile: Avatar, Background\nDecks: Card\u00A0back, Sleeve\nBattles: Sayings\n")
        << theme;
    const auto isIncluded = [&](const auto& cosmetic) {
      return ValueOr(cosmetic->attributeDictionary, "product", "") == theme;
    };
    EXPECT_EQ(std::ranges::count_if(DatabaseManager::GetAllNonCons(), isIncluded), product.contents.cosmetics)
        << "in the catalogue and in the shop";
    const auto& view = LoadBuyProductView::ShowViewWithProduct(product, "");
    game.world.Step(0.1);
    EXPECT_EQ(view.object().Find("theme")->GetAllInChildren<Image>(false).size(), 4u)
        << "background, card back, sleeve and avatar";
  }
}

TEST_F(ProductsTest, TheNextSeasonsPassFollowsTheOneThatHasEnded) {
  const auto find = [&] {
    const auto pass = shop->GetProductForCodeAsync("season_pass");
    EXPECT_TRUE(game.Until([&] { return pass.Ready(); }));
    return pass.Value().product.value();
  };
  EXPECT_FALSE(find().HasEnded());
  game.world.clock.DriveByHand(host.host.seasons.At(Channel::League, host.now).next + 1000);
  EXPECT_FALSE(find().HasEnded());
}

TEST_F(ProductsTest, WhatIsNoLongerSoldSaysWhy) {
  const auto text = [&](const ShopBuyPopupView& view) {
    game.world.Run(2, 0.1);
    game.Player().currencyUpdated();
    EXPECT_FALSE(view.object().Find("buyButton")->Get<Button>()->Interactable());
    return view.object().Find("balanceLabel")->Get<Text>()->GetText();
  };
  const RWProduct theme = *shop->GetProductForCode("theme_museum"),
                  pass = *shop->GetProductForCode("season_pass");
  const auto& seen = LoadBuyProductView::ShowViewWithProduct(theme, "");
  std::erase_if(shop->products, &RWProduct::IsTheme);  // bought on another device
  shop->changed();
  EXPECT_EQ(text(seen), "You have this already.");
  const auto& offer = LoadBuyProductView::ShowViewWithProduct(pass, "");
  game.world.clock.DriveByHand(pass.offerEnd * 1000);
  EXPECT_EQ(text(offer), "This offer is over.");
}

TEST_F(ProductsTest, ALinkToWhatIsNotSoldSaysWhyOnceTheBackendHasAnswered) {
  host.host.Change([&] { host.host.customers.Pay(game.Player().custId, "4000", 5000); });
  ASSERT_TRUE(Wait(shop->PurchaseProduct(*shop->GetProductForCode("theme_museum"))));
  const auto whyNone = [&](const char* code) {
    const auto offer = shop->GetProductForCodeAsync(code);
    EXPECT_TRUE(game.Until([&] { return offer.Ready(); }));
    EXPECT_FALSE(offer.Value().product);
    return offer.Value().whyNone;
  };
  EXPECT_EQ(whyNone("theme_museum"), "You have this already.");
  EXPECT_EQ(whyNone("theme_of_last_year"), "This offer is over.");
  game.services.network->faults = {.lostAnswers = 100, .only = "store/products"};
  EXPECT_EQ(whyNone("theme_museum"), "");
}

TEST_F(ProductsTest, AOneOffLeavesTheShop) {
  host.host.Change([&] { host.host.customers.Pay(game.Player().custId, "4000", 5000); });
  const auto& banners = game.Player().Get<BannerItems>();
  const auto areAdvertised = [&] {
    return std::ranges::count(banners.Live(false), "banner_chameleon", &RWBannerItem::asset) > 0;
  };
  ASSERT_TRUE(game.Until(areAdvertised));
  for (const char* theme : {"theme_museum", "theme_deep_sea"}) {
    ASSERT_TRUE(Wait(shop->PurchaseProduct(*shop->GetProductForCode(theme))));
    EXPECT_FALSE(shop->GetProductForCode(theme));
  }
  EXPECT_FALSE(areAdvertised());
  EXPECT_TRUE(game.Until([&] { return !game.Player().ownedNonConsumableIds.empty(); }));
}

TEST_F(ProductsTest, TheSmallestOfferThatIsEnoughIsLitAlsoAfterAPurchase) {
  Customer& player = game.Player();
  auto& popup = CanvasOverlay::Instance()->Open<NotEnoughCurrencyView>("Shop/NotEnoughCurrencyView");
  const auto lit = [&] {
    std::string codes;
    for (const auto* cell : popup.object().GetAllInChildren<ShopCellV2>())
      if (cell->object().Find("golden")->ActiveSelf()) codes += cell->shopProduct.code;
    return codes;
  };
  popup.SetupCellsForCurrency(Currency::coins, player.coinCount + 6000);
  EXPECT_EQ(lit(), "coins_12000");
  player.coinCount += 5500;
  player.currencyUpdated();
  EXPECT_EQ(lit(), "coins_1000");
}

TEST_F(ProductsTest, GuestsAreAskedToRegisterOnceTheyAreThroughWithBuying) {
  host.host.Change([&] { host.host.customers.Pay(game.Player().custId, "4000", 1000); });
  const RWProduct coins = shop->ProductsGiving("0").front();
  const auto buy = [&] { IAPManager::HandlePurchase(Wait(shop->PurchaseProduct(coins)).value(), coins); };
  const auto isAsked = [&] { return game.world.Find("CreateAccountPopup") != nullptr; };
  BasicPopupController::Tell("A pack", "that the coins are for");
  buy();
  EXPECT_FALSE(game.Until(isAsked, 6));
  Press("doneButton");
  EXPECT_TRUE(game.Until(isAsked, 6));
  game.Until([] { return false; }, 0.5);
  game.world.backPressed();
  ASSERT_TRUE(game.Until([&] { return !isAsked(); }));
  buy();
  EXPECT_FALSE(game.Until(isAsked, 6)) << "once for what costs no money";
}

TEST(PaidFor, ArrivesAlsoWhenTheGameWasKilledAndOnce) {
  TestHost host;
  const TemporaryFolder phone;
  std::string customer;
  constexpr int formula = 2, wheel = 30;
  const Catalogue::Card& fused = *host.host.catalogue->FindCard("FOODCHAIN");
  {
    TestGame game(host, phone.path);
    InstallPlatform();
    game.SignInAsGuest();
    customer = game.Player().custId;
    FusionFormulaResponse seen;
    host.host.Change([&] {
      for (const auto& [code, copies] : fused.madeBy->from) {
        const int card = host.host.catalogue->FindCard(code)->id;
        host.host.ownership.ChangeCards(customer, card, {.count = copies}, host.now);
        seen.card_model[card].required = copies;
      }
    });
    Send<StartFusionRequest>(formula, seen);
    Send<ShowAdvertRequest>(wheel);
    game.world.Run(4, 0.1);
    auto& shop = game.Player().Get<IAPManager>();
    shop.PurchaseProduct(*shop.GetProductForCode("gems_80"));
    ASSERT_TRUE(game.Until([&] { return game.world.Find("doneButton") != nullptr; }));
    game.world.Run(0.5, 0.1);
    game.services.network->faults.offline = true;
    game.world.Find("doneButton")->Get<Button>()->Click();
    game.Player().Get<WatchedAdverts>().Tell(wheel);
    game.world.Run(2, 0.1);
  }
  const auto has = [&] {
    return std::tuple(host.host.customers.Balance(customer, "4000"),
                      host.host.customers.Balance(customer, "2001"),
                      host.host.ownership.Cards(customer, fused.id).count);
  };
  EXPECT_EQ(has(), std::tuple(50, 1, 0));
  for (int start = 0; start < 2; ++start) {
    TestGame game(host, phone.path);
    game.EnterGame();
    game.world.Run(5, 0.1);
    EXPECT_EQ(has(), std::tuple(130, 2, 1));
    EXPECT_EQ(game.Player().gemCount, 130);
  }
}

}  // namespace
